using Engine.Application;
using Engine.Scene;
using QUON.Common;
using QUON.Downloader;

/// <summary>Shows the update's state to the player: in dialogs, and in the loading screen's tip and progress bar.</summary>
public class UpdateUIController : StageBehaviour
{
    private const int BytesPerMegabyte = 1 << 20;
    private const float SampleSeconds = 1, StallSeconds = 2;
    private const string StalledText = "DownStalled";

    public UpdateDialogController? m_UpdateDialogUI;

    private static UpdateUIController? current;

    private readonly List<DownloaderManager> mDownLoadManagers = [];
    private long mLastDownSize = -1, lastWholeSize;
    private uint mLastDownloadSpeed;
    // Before the start, so that the first call begins a new sample.
    private (float Time, long Size, uint? Speed) sample = (-StallSeconds, 0, null);
    private float lastArrival;
    private bool isStalled;

    static UpdateUIController() => App.Ended += static () => current = null;

    /// <summary>The most recently created instance; null once it is destroyed.</summary>
    public static UpdateUIController? instance => current.OrNull();

    /// <summary>Shows the dialog or tip of a state. The arguments depend on the state: button actions first, then numbers, then strings.</summary>
    public void ShowMessage(UpdateControlState state, params object?[]? args)
    {
        SDKBIBridge.SendBIEvent("UpdateControlShowMessage", new() { ["state"] = state.ToString() });
        switch (state)
        {
            case UpdateControlState.CC_CheckVersionFail:
                ShowDialog(Text(SystemLangType.CheckVersionFailed, StringArgument(1)), SystemLangType.ResetTitle, Action(0));
                break;
            case UpdateControlState.CC_UpdateVersionFailed:
                ShowDialog(Text(SystemLangType.UpdateVersionFailed, StringArgument(1)), SystemLangType.ResetTitle, Action(0));
                break;
            case UpdateControlState.CC_DownApplicationFailed:
                ShowDialog(Text(SystemLangType.DownApplicationFailed, StringArgument(1)), SystemLangType.Exit, Action(0));
                break;
            case UpdateControlState.CC_RestartApp:
                ShowDialog(Text(SystemLangType.RestartMessage), SystemLangType.RestartTitle, Action(0));
                break;
            case UpdateControlState.CC_ResetApp:
                ShowDialog(Text(SystemLangType.ResetMessage), SystemLangType.ResetTitle, Action(0));
                break;
            case UpdateControlState.CC_ForceUpgrade:
                ShowDialog(GetUpdateMessage(Number(1), StringArgument(2)), SystemLangType.Update, Action(0));
                break;
            case UpdateControlState.CC_CanUpgrade:
                ShowDialog(GetUpdateMessage(Number(2), StringArgument(3)), SystemLangType.Continue, SystemLangType.Update, Action(0), Action(1));
                break;
            case UpdateControlState.CC_ResSizeMore:
                long size = Argument(2) is long bytes ? bytes : 0;
                ShowDialog(Text(SystemLangType.UpdateOverSize, size / BytesPerMegabyte), SystemLangType.Exit, SystemLangType.Update, Action(0), Action(1));
                break;
            case UpdateControlState.CC_NotEnoughSpace:
                ShowDialog(Text(SystemLangType.NotEnoughSpace), SystemLangType.Exit, SystemLangType.Update, Action(0), Action(1));
                break;
            case UpdateControlState.CC_UpdateResFail:
                ShowDialog(SystemLangMrg.GetSystemLang(Number(2)), SystemLangType.Exit, SystemLangType.Update, Action(0), Action(1));
                break;
            case UpdateControlState.CC_CFG_CDN_404_TESTMODE:
                ShowDialog(Text(SystemLangType.CfgVersionDifferent, GameVersion.GetClientCfgVersion(), GameVersion.GetUpdateCfgVersion()),
                    SystemLangType.Exit, SystemLangType.Continue, Action(0), Action(1));
                break;
            case UpdateControlState.CC_OpenMiniSelectUI when m_UpdateDialogUI != null:
                m_UpdateDialogUI.ShowDialog("", Text(SystemLangType.Mini4G), Text(SystemLangType.MiniAll), Text(SystemLangType.MiniWifi),
                    Action(0), Action(1), Action(2));
                break;
            case UpdateControlState.CC_Install:
                ShowInstallMessage();
                break;
            case UpdateControlState.CC_UpdateRes:
                ShowUpdateRes(args);
                break;
            case UpdateControlState.CC_DownApplication:
                ShowDownLoadApplication(args);
                break;
            case UpdateControlState.CC_UpdateCfg:
                ShowUpdateCfg(args);
                break;
            case UpdateControlState.CC_CheckRes when Number(0) is 1 or 2:
                LoadingController.SetTipsLabel(Number(0) == 2 ? SystemLangType.CheckRes : SystemLangType.CheckResComplete);
                break;
        }

        object? Argument(int i) => i < args?.Length ? args[i] : null;
        Action? Action(int i) => Argument(i) as Action;
        int Number(int i) => Argument(i) is int number ? number : 0;
        string StringArgument(int i) => Argument(i) as string ?? "";
    }

    /// <summary>Includes a downloader in the combined progress that is shown.</summary>
    public void RegisterDownLoaderMgr(DownloaderManager manager)
    {
        if (!mDownLoadManagers.Contains(manager))
            mDownLoadManagers.Add(manager);
    }

    public void ClearAllDownLoaderMgrData()
    {
        (mLastDownSize, mLastDownloadSpeed) = (-1, 0);
        mDownLoadManagers.Clear();
    }

    /// <summary>Refreshes the progress bar and the tip from the registered downloaders.</summary>
    public void SetDownLoadInfo()
    {
        long files = 0, allFiles = 0, size = 0, wholeSize = 0;
        uint speed = 0;
        foreach (DownloaderManager manager in mDownLoadManagers)
        {
            files += manager.GetCurLoadCount();
            allFiles += manager.GetTotalDownCount();
            size += manager.GetShowDownSize();
            wholeSize += manager.GetTotalDownSize();
            speed += manager.downloadSpeed;
        }

        speed = Measure(size) ?? speed;
        // The sizes of earlier downloads count too, so only a larger sum tells that a new one has begun.
        if (size != mLastDownSize || wholeSize != lastWholeSize)
            (lastArrival, lastWholeSize) = (Time.Real, wholeSize);
        bool hasStalled = Time.Real - lastArrival >= StallSeconds;
        if (size == mLastDownSize && speed == mLastDownloadSpeed && hasStalled == isStalled)
            return;
        (mLastDownSize, mLastDownloadSpeed, isStalled) = (size, speed, hasStalled);
        if (wholeSize > 0)
            SetProgress((float)((double)size / wholeSize));
        string text = isStalled ? SystemLangMrg.GetSystemLang(StalledText) : Text(SystemLangType.DownProgress);
        LoadingController.Instance?.SetTips(string.Format(text, files, allFiles,
            CommonUtils.SizeConvertToString(size), CommonUtils.SizeConvertToString(wholeSize), CommonUtils.SizeConvertToString(speed)));
    }

    public void SetProgress(float progress) => LoadingController.SetProgress(progress);

    public void SetUnzipInfo(int index, int total)
    {
        SetProgress((float)index / total);
        LoadingController.SetTipsLabelWithParams(SystemLangType.UnzipConfig, index, total);
    }

    public void SetAppDownLoadInfo(long downSize, long totalSize)
    {
        SetProgress((float)downSize / totalSize);
        LoadingController.Instance?.SetTips($"{CommonUtils.SizeConvertToString(downSize)}/{CommonUtils.SizeConvertToString(totalSize)}");
    }

    /// <summary>The message that offers a newer application version, with its size if that is above 0.</summary>
    public string GetUpdateMessage(int size, string version)
    {
        string message = Text(SystemLangType.UpdateMessage, version);
        return size > 0 ? $"{message}\n{Text(SystemLangType.UpdateSizeMessage, size)}" : message;
    }

    public void ShowInstallMessage() => LoadingController.SetTipsLabel(SystemLangType.InstallRes);

    public void ShowUpdateRes(object?[]? args) => LoadingController.SetTipsLabel(SystemLangType.UpdateRes);

    public void ShowUpdateCfg(object?[]? args) => LoadingController.SetTipsLabel(SystemLangType.UpdateCfg);

    public void ShowDownLoadApplication(object?[]? args) => LoadingController.SetTipsLabel(SystemLangType.DownApplication);

    public void SetMessage(string key) { }

    /// <summary>Tells the player that a server has not answered and is being asked again.</summary>
    internal static void ShowRetry() =>
        LoadingController.Instance?.SetTips(SystemLangMrg.GetSystemLang(ClientMsgErrorCode.ERR_VERSION_DOWNLOAD_SRVFILELIST_TIMEOUT));

    protected override void OnCreated() => current = this;

    /// <summary>
    /// The speed of the last second; null during the first one. The downloaders' own speed covers only a few frames once they have run for a while,
    /// which is too jumpy to read.
    /// </summary>
    private uint? Measure(long size)
    {
        float elapsed = Time.Real - sample.Time;
        if (elapsed >= StallSeconds || size < sample.Size)
            sample = (Time.Real, size, null);
        else if (elapsed >= SampleSeconds)
            sample = (Time.Real, size, (uint)((size - sample.Size) / elapsed));
        return sample.Speed;
    }

    private static string Text(SystemLangType type) => SystemLangMrg.GetSystemLang(type);

    private static string Text(SystemLangType type, params object?[] values) => string.Format(Text(type), values);

    private void ShowDialog(string message, SystemLangType button, Action? action)
    {
        if (m_UpdateDialogUI != null)
            m_UpdateDialogUI.ShowDialog(message, Text(button), action);
    }

    private void ShowDialog(string message, SystemLangType left, SystemLangType right, Action? leftAction, Action? rightAction)
    {
        if (m_UpdateDialogUI != null)
            m_UpdateDialogUI.ShowDialog(message, Text(left), Text(right), leftAction, rightAction);
    }
}
