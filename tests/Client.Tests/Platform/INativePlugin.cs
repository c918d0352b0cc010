namespace Client.Tests.Platform;

/// <summary>The methods of the native plugin's class.</summary>
public interface INativePlugin
{
    bool Init();
    bool FileExist(string path);
    bool DataExist(string folder);
    int BeginCopyDataFiles(string folder);
    string? GetNeedCopyFileName(int index);
    void CopyAFile(string source, string target);
    void CopyAssets(string folder, string target);
    void InstallApk(string file);
    bool HasViberator();
    void HitHard();
    string? GetCpuInfo();
    void Mess(string title, string message, string button, string function);
    void MessDoubleButton(string title, string message, string cancel, string other, string cancelFunction, string otherFunction);
    void ShowProgressDialog(string title, string message);
    void CancleProgressDialog();
    string? GetBundleId();
    string? GetBundleVersion();
    int GetBundleVersionCode();
    string? GetSDCardPath();
    string? GetSysPath();
    long GetSDFreeSize(string path);
    long GetFreeSize();
    long GetInstallAssetsSDCardSize();
    int GetNetState();
    void CopyTextToClipboard(string text);
    string? GetTextFromClipboard();
    void EnableLockScreen();
    string? GetAvailMemory();
    string? GetTotalMemory();
    string? GetMemInfo();
    int getScreenBrightness();
    void setBrightness(int brightness);
    void resetBrightness();
    string? getPhoneSign();
}
