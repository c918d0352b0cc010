using Engine.Application;
using Engine.Native;

/// <summary>
/// Wraps the native plugin: packaged files, storage, memory, clipboard, screen and simple dialogs. Methods without a fallback value throw
/// <see cref="NativeException"/> if the native call fails.
/// </summary>
public class PluginTool
{
    public const string PluginName = "com.quon.plugin.PluginTool";

    private static PluginTool? mInst;

    private NativeObject? activity;

    static PluginTool() => App.Ended += static () => mInst = null;

    public static PluginTool instance
    {
        get
        {
            if (mInst == null)
            {
                mInst = new PluginTool();
                mInst.activity = NativeSide.Create(PluginName);
                mInst.InitPlugin();
            }

            return mInst;
        }
    }

    /// <summary>The native plugin object. If creating it failed, the next access tries again.</summary>
    public NativeObject obj_Activity => activity ??= NativeSide.Create(PluginName);

    public int VersionCode { get; set; }

    public bool Init() => InitPlugin();

    public bool InitPlugin() =>
        TryCall(() => obj_Activity.Call<bool>("Init"), fallback: false,
            static e => LeveledLog.Warning($"Failed to initialise the native plugin: {e.Message}"));

    /// <summary>Whether a file is packaged with the app. The path is relative to the asset folder.</summary>
    public bool AssetFileExist(string srcPath) => obj_Activity.Call<bool>("FileExist", srcPath);

    public bool HasDataFile(string FolderNamer) => obj_Activity.Call<bool>("DataExist", FolderNamer);

    /// <summary>Lists a packaged folder and returns its file count; <see cref="GetAssetFileName"/> then returns each name.</summary>
    public int GetAssetFilesNumber(string assetDir) => obj_Activity.Call<int>("BeginCopyDataFiles", assetDir);

    public string? GetAssetFileName(int index) => obj_Activity.Call<string?>("GetNeedCopyFileName", index);

    /// <summary>Copies a packaged file to the destination path, synchronously.</summary>
    public void CopyAFile(string srcFile, string destFile) => obj_Activity.Call("CopyAFile", srcFile, destFile);

    public void CopyAssets(string assetDir, string destDir) => obj_Activity.Call("CopyAssets", assetDir, destDir);

    public void Install(string file) => obj_Activity.Call("InstallApk", file);

    public bool HasViberator() => obj_Activity.Call<bool>("HasViberator");

    /// <summary>Vibrates the device.</summary>
    public void HitHard() => obj_Activity.Call("HitHard");

    public string? GetMobileCPUInfo() => obj_Activity.Call<string?>("GetCpuInfo");

    /// <summary>Shows a dialog with one button. Pressing it makes the native side call <paramref name="delFun"/>.</summary>
    public void AndroidMess(string titleInfo, string messageInfo, string positiveButton, string delFun) =>
        obj_Activity.Call("Mess", titleInfo, messageInfo, positiveButton, delFun);

    public void AndroidMessDoubleButton(string titleInfo, string messageInfo, string cancelButton, string otherButton, string cancelFun, string otherFun) =>
        obj_Activity.Call("MessDoubleButton", titleInfo, messageInfo, cancelButton, otherButton, cancelFun, otherFun);

    public void AndroidShowProgressDialog(string titleInfo, string messageInfo) => obj_Activity.Call("ShowProgressDialog", titleInfo, messageInfo);

    public void AndroidCancleProgressDialog() => obj_Activity.Call("CancleProgressDialog");

    public string? GetBundleId() => obj_Activity.Call<string?>("GetBundleId");

    public string? GetBundleVersion() => obj_Activity.Call<string?>("GetBundleVersion");

    public int GetBundleVersionCode() =>
        TryCall(() => obj_Activity.Call<int>("GetBundleVersionCode"), 0,
            static e => LeveledLog.Warning($"Failed to read the app's version code: {e.Message}"));

    public string? GetSDCardPath() => obj_Activity.Call<string?>("GetSDCardPath");

    public string? GetSysPath() => obj_Activity.Call<string?>("GetSysPath");

    /// <summary>Free bytes on the SD card; 0 if there is none or the call fails.</summary>
    public long GetSDFreeSize() =>
        TryCall(() => GetSDCardPath() is { Length: > 0 } path ? obj_Activity.Call<long>("GetSDFreeSize", path) : 0, 0, LogSizeError);

    public long GetFreeSize() => TryCall(() => obj_Activity.Call<long>("GetFreeSize"), 0, LogSizeError);

    /// <summary>Free bytes on the storage that holds the game's files.</summary>
    public long GetInstallAssetsSDCardSize() => obj_Activity.Call<long>("GetInstallAssetsSDCardSize");

    public int GetNetState() => TryCall(() => obj_Activity.Call<int>("GetNetState"), -1, LogError);

    /// <summary>Copies text to the clipboard. Returns false if the text is empty or the call fails.</summary>
    public bool CopyToClipboard(string? strInput) => !string.IsNullOrEmpty(strInput) && TryCall(() =>
    {
        obj_Activity.Call("CopyTextToClipboard", strInput);
        return true;
    }, fallback: false, LogError);

    public string? GetFromClipboard() => TryCall(() => obj_Activity.Call<string?>("GetTextFromClipboard"), "", LogError);

    public void EnableLockScreen() => obj_Activity.Call("EnableLockScreen");

    public string? GetAvailMemory() => obj_Activity.Call<string?>("GetAvailMemory");

    public string? GetTotalMemory() => obj_Activity.Call<string?>("GetTotalMemory");

    public string? GetAllMemoryInfo() => obj_Activity.Call<string?>("GetMemInfo");

    public int GetScreenBrightness() => obj_Activity.Call<int>("getScreenBrightness");

    public void SetScreenBrightness(int brightness) => ChangeBrightness("setBrightness", brightness);

    public void EntryPowerSaving(int brightness) => SetScreenBrightness(brightness);

    /// <summary>Restores the system's screen brightness. The argument is ignored.</summary>
    public void OutPowerSaving(int brightness) => ChangeBrightness("resetBrightness");

    /// <summary>Returns a unique device identifier, or the engine's device id if the native call fails.</summary>
    public string? GetPhoneSign() =>
        TryCall(() => obj_Activity.Call<string?>("getPhoneSign"), Device.Id, static e => LeveledLog.Error("PluginTool:GetPhoneSign is " + e));

    public void OpenUrl(string url) => App.OpenUrl(url);

    public string GetResPath() => Folders.Persistent + "/";

    /// <summary>Copies a file, overwriting the destination and creating its folder. Logs and returns false if the copy fails.</summary>
    public bool CopyFile(string srcPath, string destFile)
    {
        if (Path.GetDirectoryName(destFile) is { Length: > 0 } folder)
            Directory.CreateDirectory(folder);
        return TryCall(() =>
        {
            File.Copy(srcPath, destFile, overwrite: true);
            return true;
        }, fallback: false, static e => LeveledLog.Warning(e.ToString()));
    }

    /// <summary>Appends all files below a folder to the list, each folder's files before those of its subfolders.</summary>
    public static void GetAllFilesByRecursion(ref List<string>? filesList, string? dirPath)
    {
        if (string.IsNullOrEmpty(dirPath))
            return;
        filesList ??= [];
        filesList.AddRange(Directory.GetFiles(dirPath).Select(FileUtility.NormalizeSlashes));
        foreach (string folder in Directory.GetDirectories(dirPath))
            GetAllFilesByRecursion(ref filesList, folder);
    }

    /// <summary>Appends all files below a folder to the list, in the order in which the file system enumerates them.</summary>
    public static void GetAllFilesByRecursion2(ref List<string>? filesList, string? dirPath)
    {
        if (string.IsNullOrEmpty(dirPath))
            return;
        filesList ??= [];
        filesList.AddRange(Directory.GetFiles(dirPath, "*.*", SearchOption.AllDirectories).Select(FileUtility.NormalizeSlashes));
    }

    private void ChangeBrightness(string method, params object?[] arguments) => TryCall(() =>
    {
        obj_Activity.Call(method, arguments);
        return true;
    }, fallback: false, static e => LeveledLog.Warning($"Failed to change the screen brightness: {e.Message}"));

    private static T TryCall<T>(Func<T> call, T fallback, Action<Exception> report)
    {
        try
        {
            return call();
        }
        catch (Exception e)
        {
            report(e);
            return fallback;
        }
    }

    private static void LogError(Exception e) => LeveledLog.Error(e.ToString());

    private static void LogSizeError(Exception e) => LeveledLog.Error("exception===" + e.Message);
}
