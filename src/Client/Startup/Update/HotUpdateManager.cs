using Engine.Application;
using Open.Tools;
using QUON.Common;
using QUON.Update;

namespace QUON.HotUpdate;

/// <summary>Runs the long steps of the update one at a time. What fails ends in a dialog whose button begins the program anew.</summary>
public class HotUpdateManager : Singleton<HotUpdateManager>, IHotUpdateService
{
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
                if (Watch(ref _checkVersionOperation, static () => new(), "CheckVersion", "OnCheckVersionDone") is { } check)
                    End(check, UpdateControlState.CC_CheckVersionFail, ref _checkUpdateCallback);
                break;
            case ESteps.UpdateVersion:
                if (Watch(ref _updateVersionOperation, static () => new(), "BeginUpdate", "OnUpdateDone") is { } update)
                    End(update, UpdateControlState.CC_UpdateVersionFailed, ref _cfgResUpdateCallback);
                break;
            case ESteps.ReCheckVersion:
                if (Watch(ref _reCheckVersionOperation, static () => new(), "ReCheckRemoteVersion", "ReCheckRemoteVersionDone") is { } reCheck)
                    End(reCheck);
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

    /// <summary>Starts the operation of a step, and gives it back once it is over.</summary>
    private static T? Watch<T>(ref T? operation, Func<T> make, string begun, string ended) where T : HotUpdateBaseOperation
    {
        if (operation == null)
        {
            LogStep(begun);
            operation = make();
            operation.AutoStart();
            return null;
        }

        if (!operation.IsDone)
            return null;
        LogStep(ended);
        T done = operation;
        operation = null;
        return done;
    }

    private void End(ReCheckVersionOperation operation)
    {
        (_steps, _err) = (ESteps.None, operation.Error);
        if (operation.Status == EOperationStatus.Failed)
            Show(UpdateControlState.CC_CheckVersionFail, (Action)ResetApp, _err);
        else if (operation.IsAnyVersionChanged())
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
