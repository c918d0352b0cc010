/*
 * Answers the calls of the plugin interface with desktop equivalents: packaged files, dialogs,
 * storage and memory figures, the clipboard and app information. Most methods forward directly to
 * a helper such as PackageFiles, MessageBox or Machine. Functions without a desktop counterpart
 * return a fixed value or go to Unsupported.LogOnce. State is kept for two things, the list of
 * files in a stepwise copy and the current progress dialog.
 */
using Engine.Application;
using Engine.Input;
using Engine.Scene;

namespace Desktop.Native;

/// <summary>The desktop implementation of the native plugin behind <see cref="PluginTool"/>. Packaged assets are in the streaming folder.</summary>
internal sealed class DevicePlugin
{
    public const string ClassName = "com.quon.plugin.PluginTool";

    /// <summary>
    /// Filled by BeginCopyDataFiles and read by index in GetNeedCopyFileName.
    /// </summary>
    private string[] filesToCopy = [];
    private MessageBox? progress;

    public bool Init() => true;

    public bool FileExist(string path) => PackageFiles.Exists(path);

    public bool DataExist(string folder) => Directory.Exists(PackageFiles.ResolveInside(Folders.Persistent, folder));

    /// <summary>
    /// Starts a stepwise copy: the returned count tells the caller which indexes are valid, 0 to
    /// count - 1. Another call replaces the list.
    /// </summary>
    public int BeginCopyDataFiles(string folder) => (filesToCopy = PackageFiles.List(folder)).Length;

    /// <summary>
    /// Throws if the index is outside the current list, which is empty until BeginCopyDataFiles has
    /// run.
    /// </summary>
    public string GetNeedCopyFileName(int index) => filesToCopy[index];

    public void CopyAFile(string source, string target) => PackageFiles.Copy(source, target);

    /// <summary>
    /// Copies the whole folder in one call, keeping each file's name relative to the folder.
    /// </summary>
    public void CopyAssets(string folder, string targetFolder)
    {
        foreach (string file in PackageFiles.List(folder))
            PackageFiles.Copy($"{folder}/{file}", $"{targetFolder}/{file}");
    }

    public void InstallApk(string file) => Unsupported.LogOnce();

    public bool HasViberator() => false;

    public void HitHard() => Unsupported.LogOnce();

    public string GetCpuInfo() => Device.ProcessorKind;

    /// <summary>Shows a dialog with one button. <paramref name="function"/> is the engine message that it sends, as "object.method".</summary>
    public void Mess(string title, string message, string button, string function) =>
        MessageBox.Show(title, message, (button, function));

    /// <summary>
    /// Each button is paired with its own function, and the cancel button is passed first.
    /// </summary>
    public void MessDoubleButton(string title, string message, string cancelButton, string otherButton, string cancelFunction, string otherFunction) =>
        MessageBox.Show(title, message, (cancelButton, cancelFunction), (otherButton, otherFunction));

    /// <summary>Shows a dialog without buttons, which stays until it is cancelled or replaced.</summary>
    public void ShowProgressDialog(string title, string message)
    {
        // Removes the previous dialog, since the field can hold only one and the older would
        // otherwise stay on screen.
        CancleProgressDialog();
        progress = MessageBox.Show(title, message);
    }

    public void CancleProgressDialog()
    {
        if (progress != null)
            EngineObject.Destroy(progress.SceneObject);
    }

    public string GetBundleId() => App.Identifier;

    public string GetBundleVersion() => App.Version;

    public int GetBundleVersionCode() => Package.VersionCode;

    /// <summary>
    /// The desktop has no separate card storage, so this and GetSysPath return the same folder.
    /// </summary>
    public string GetSDCardPath() => Folders.Persistent;

    public string GetSysPath() => Folders.Persistent;

    /// <summary>
    /// Machine.FreeBytes creates the folder if it is missing, so asking for the free size can
    /// change the disk.
    /// </summary>
    public long GetSDFreeSize(string path) => Machine.FreeBytes(path);

    public long GetFreeSize() => Machine.FreeBytes(Folders.Persistent);

    public long GetInstallAssetsSDCardSize() => Machine.FreeBytes(Folders.Persistent);

    public int GetNetState() => Machine.NetworkType;

    public void CopyTextToClipboard(string text) => Clipboard.Text = text;

    public string GetTextFromClipboard() => Clipboard.Text;

    /// <summary>
    /// Lets the screen turn off again by no longer keeping the device awake.
    /// </summary>
    public void EnableLockScreen() => App.KeepAwake = false;

    public string GetAvailMemory() => Megabytes(Machine.FreeMemory);

    public string GetTotalMemory() => Megabytes(Machine.Memory);

    /// <summary>
    /// Free memory comes first, as in "2048 MB / 8192 MB".
    /// </summary>
    public string GetMemInfo() => $"{GetAvailMemory()} / {GetTotalMemory()}";

    /// <summary>Always -1, which means that the system controls the brightness.</summary>
    public int getScreenBrightness() => -1;

    public void setBrightness(int brightness) => Unsupported.LogOnce();

    public void resetBrightness() => Unsupported.LogOnce();

    public string getPhoneSign() => Device.Id;

    /// <summary>
    /// Shifting by 20 bits divides by 1,048,576 and rounds down, so 1,572,864 bytes become "1 MB".
    /// </summary>
    private static string Megabytes(long bytes) => $"{bytes >> 20} MB";
}
