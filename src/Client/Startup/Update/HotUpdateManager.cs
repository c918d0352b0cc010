using Engine.Application;
using Open.Tools;
using QUON.Common;
using QUON.Update;

namespace QUON.HotUpdate;

/// <summary>Runs the long steps of the update one at a time. What fails ends in a dialog whose button begins the program anew.</summary>
public class HotUpdateManager : Singleton<HotUpdateManager>, IHotUpdateService
{
    private const int MaxRequests = 3;

    private ESteps _steps;
    private Action<bool, string?>? _checkUpdateCallback, _cfgResUpdateCallback, _appUpdateCallback;
    private IFilterTagsManager? m_FilterTagsManager;
    private string _err = "";
    private CheckVersionOperation? _checkVersionOperation;
    private UpdateVersionOperation? _updateVersionOperation;
    private ReCheckVersionOperation? _reCheckVersionOperation;

    private enum ESteps
    {
        None = 0,
        CheckVersion = 1,
        UpdateVersion = 2,
        ReCheckVersion = 3,
    }

    /// <summary>Opens the first of the addresses, which may stand in one text with ";" between them.</summary>
    public void UpdateApp() => OpenUrl(GameVersion.GetRecommandAppAddr().Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).FirstOrDefault());

    /// <summary>Hands a web address to the system.</summary>
    public static void OpenUrl(string? url)
    {
        if (string.IsNullOrEmpty(url))
        {
            Log.Error(" OpenUrl null url ");
            return;
        }

        Log.Info($"OpenUrl {url}");
        App.OpenUrl(url);
    }

    public void CheckVersion(Action<bool, string?>? callback)
    {
        Log.Info($"{CommonDefine.HOTUPDATE} HotUpdateManager, CheckUpdate");
        (_checkUpdateCallback, _err, _checkVersionOperation) = (callback, "", null);
        _steps = ESteps.CheckVersion;
        LoadingController.SetTipsLabelWithParams(SystemLangType.CHECK_VERSION);
    }

    /// <summary>Brings configuration and resources to the versions that the version service named.</summary>
    public void UpdateCfgRes(Action<bool, string?>? callback)
    {
        Log.Info($"{CommonDefine.HOTUPDATE} HotUpdateManager, BeginUpdate");
        (_cfgResUpdateCallback, _err, _updateVersionOperation) = (callback, "", null);
        _steps = ESteps.UpdateVersion;
        LoadingController.SetTipsLabelWithParams(SystemLangType.UPDATE_VERSION);
    }

    /// <summary>Looks from inside the running game whether there is something new; a dialog tells the player.</summary>
    public void ReCheckVersion()
    {
        Log.Info($"{CommonDefine.HOTUPDATE} HotUpdateManager, ReCheckVersion");
        _steps = ESteps.ReCheckVersion;
        LoadingController.SetTipsLabelWithParams(SystemLangType.CHECK_VERSION);
    }

    /// <summary>Asks the player to fetch a newer application where there is one. Calls back when he goes on without it.</summary>
    public void UpdateAPP(Action<bool, string?>? callback)
    {
        _appUpdateCallback = callback;
        switch (GameVersion.GetAppUpdateStrategy())
        {
            case EAppUpdateStrategy.ForceUpdate:
                ShowForceUpgrade();
                break;
            case EAppUpdateStrategy.RecommendUpdate:
                ShowCanUpgrade();
                break;
            default:
                EndAppUpdate();
                break;
        }
    }

    public void SetUpdateFilterTagsManager(IFilterTagsManager? manager) => m_FilterTagsManager = manager;

    public IFilterTagsManager? GetUpdateFilterTagsManager() => m_FilterTagsManager;

    public override void OnUpdate(float deltaTime)
    {
        switch (_steps)
        {
            case ESteps.CheckVersion:
                WatchCheckVersion();
                break;
            case ESteps.UpdateVersion:
                WatchUpdateVersion();
                break;
            case ESteps.ReCheckVersion:
                WatchReCheckVersion();
                break;
        }
    }

    private static void LogStep(string step) => Log.Info($"{CommonDefine.HOTUPDATE} HotUpdateManager, ESteps:{step}");

    private static void ResetApp()
    {
        GameVersion.Clear();
        StageTools.Restart();
    }

    private static void RestartApp() => StageTools.Restart();

    private static void Show(UpdateControlState state, params object?[] args)
    {
        if (UpdateUIController.instance is { } ui)
            ui.ShowMessage(state, args);
        else
            Log.Error($"Nobody can show the player {state}: {string.Join(", ", args.Where(static arg => arg is not Delegate))}");
    }

    private void WatchCheckVersion()
    {
        if (_checkVersionOperation == null)
        {
            LogStep("CheckVersion");
            _checkVersionOperation = new CheckVersionOperation { MAX_REQUEST_REMOTE_VERSION = MaxRequests };
            _checkVersionOperation.AutoStart();
            return;
        }

        if (!_checkVersionOperation.IsDone)
            return;
        LogStep("OnCheckVersionDone");
        CheckVersionOperation ended = _checkVersionOperation;
        _checkVersionOperation = null;
        End(ended, UpdateControlState.CC_CheckVersionFail, ref _checkUpdateCallback);
    }

    private void WatchUpdateVersion()
    {
        if (_updateVersionOperation == null)
        {
            LogStep("BeginUpdate");
            _updateVersionOperation = new UpdateVersionOperation();
            _updateVersionOperation.AutoStart();
            return;
        }

        if (!_updateVersionOperation.IsDone)
            return;
        LogStep("OnUpdateDone");
        UpdateVersionOperation ended = _updateVersionOperation;
        _updateVersionOperation = null;
        End(ended, UpdateControlState.CC_UpdateVersionFailed, ref _cfgResUpdateCallback);
    }

    private void WatchReCheckVersion()
    {
        if (_reCheckVersionOperation == null)
        {
            _reCheckVersionOperation = new ReCheckVersionOperation { MAX_REQUEST_REMOTE_VERSION = MaxRequests };
            _reCheckVersionOperation.AutoStart();
            LogStep("ReCheckRemoteVersion");
            return;
        }

        if (!_reCheckVersionOperation.IsDone)
            return;
        LogStep("ReCheckRemoteVersionDone");
        ReCheckVersionOperation ended = _reCheckVersionOperation;
        (_reCheckVersionOperation, _steps, _err) = (null, ESteps.None, ended.Error);
        if (ended.Status == EOperationStatus.Failed)
            Show(UpdateControlState.CC_CheckVersionFail, (Action)ResetApp, _err);
        else if (ended.IsAnyVersionChanged())
            Show(UpdateControlState.CC_RestartApp, (Action)RestartApp);
    }

    /// <summary>The step is over before anybody hears of it: whoever is called back may begin the next one.</summary>
    private void End(AsyncOperationBase operation, UpdateControlState failed, ref Action<bool, string?>? callback)
    {
        (_steps, _err) = (ESteps.None, operation.Error);
        if (operation.Status == EOperationStatus.Failed)
        {
            Show(failed, (Action)ResetApp, _err);
            return;
        }

        Action<bool, string?>? done = callback;
        callback = null;
        done?.Invoke(_err.Length == 0, _err);
    }

    // The dialog hides at each press. Whoever comes back from the store finds it again.
    private void ShowForceUpgrade() => Show(UpdateControlState.CC_ForceUpgrade, (Action)(() =>
    {
        UpdateApp();
        ShowForceUpgrade();
    }), GameVersion.GetRecommendAppSizeM(), GameVersion.GetRecommendAppVersion());

    private void ShowCanUpgrade() => Show(UpdateControlState.CC_CanUpgrade, (Action)EndAppUpdate, (Action)(() =>
    {
        UpdateApp();
        ShowCanUpgrade();
    }), GameVersion.GetRecommendAppSizeM(), GameVersion.GetRecommendAppVersion());

    private void EndAppUpdate()
    {
        Action<bool, string?>? done = _appUpdateCallback;
        _appUpdateCallback = null;
        done?.Invoke(false, null);
    }
}
