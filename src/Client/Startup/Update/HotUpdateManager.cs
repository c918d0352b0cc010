using Engine.Application;
using Open.Tools;
using QUON.Common;
using QUON.Update;

namespace QUON.HotUpdate;

/// <summary>
/// Runs the update's steps one at a time, and beside them a check for new versions. A failed step shows a dialog whose button restarts the application.
/// </summary>
public class HotUpdateManager : Singleton<HotUpdateManager>, IHotUpdateService
{
    private ESteps steps;
    private Action<bool, string?>? checkUpdateCallback, cfgResUpdateCallback, appUpdateCallback;
    private IFilterTagsManager? filterTagsManager;
    private string err = "";
    private bool isReChecking;
    private CheckVersionOperation? checkVersionOperation;
    private UpdateVersionOperation? updateVersionOperation;
    private ReCheckVersionOperation? reCheckVersionOperation;

    private enum ESteps
    {
        None = 0,
        CheckVersion = 1,
        UpdateVersion = 2,
    }

    /// <summary>Opens the application's download URL; of several separated by ";", the first.</summary>
    public void UpdateApp() =>
        OpenUrl(GameVersion.GetRecommandAppAddr().Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).FirstOrDefault());

    /// <summary>Opens a URL with the system's handler.</summary>
    public static void OpenUrl(string? url)
    {
        if (string.IsNullOrEmpty(url))
        {
            Log.Error(" OpenUrl null url ");
            return;
        }

        Log.Info($"OpenUrl {Secrets.Mask(url)}");
        App.OpenUrl(url);
    }

    /// <summary>
    /// Determines the versions to update to, instead of a running step. The callback is invoked on the main thread, on success only. If another call
    /// repeats the check, that check's success counts for both.
    /// </summary>
    public void CheckVersion(Action<bool, string?>? callback)
    {
        Log.Info($"{CommonDefine.HOTUPDATE} HotUpdateManager, CheckUpdate");
        checkUpdateCallback = steps == ESteps.CheckVersion ? checkUpdateCallback + callback : callback;
        Begin(ESteps.CheckVersion);
        LoadingController.SetTipsLabelWithParams(SystemLangType.CHECK_VERSION);
    }

    /// <summary>Updates both packages to the versions that the check found. The callback is treated as by <see cref="CheckVersion"/>.</summary>
    public void UpdateCfgRes(Action<bool, string?>? callback)
    {
        Log.Info($"{CommonDefine.HOTUPDATE} HotUpdateManager, BeginUpdate");
        cfgResUpdateCallback = steps == ESteps.UpdateVersion ? cfgResUpdateCallback + callback : callback;
        Begin(ESteps.UpdateVersion);
        LoadingController.SetTipsLabelWithParams(SystemLangType.UPDATE_VERSION);
    }

    /// <summary>
    /// Checks for new versions while the game runs. If there are any, or if the service can't be reached, a dialog asks the player to restart.
    /// An update that runs meanwhile installs them.
    /// </summary>
    public void ReCheckVersion()
    {
        Log.Info($"{CommonDefine.HOTUPDATE} HotUpdateManager, ReCheckVersion");
        isReChecking = true;
        LoadingController.SetTipsLabelWithParams(SystemLangType.CHECK_VERSION);
    }

    /// <summary>Prompts for a newer application if there is one. The callback is invoked if there is none, or if the player skips it.</summary>
    public void UpdateAPP(Action<bool, string?>? callback)
    {
        appUpdateCallback = callback;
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

    public void SetUpdateFilterTagsManager(IFilterTagsManager? manager) => filterTagsManager = manager;

    public IFilterTagsManager? GetUpdateFilterTagsManager() => filterTagsManager;

    public override void OnUpdate(float deltaTime)
    {
        switch (steps)
        {
            case ESteps.CheckVersion:
                if (StartOrPoll(ref checkVersionOperation, static () => new(), "CheckVersion", "OnCheckVersionDone") is { } check)
                    End(check, UpdateControlState.CC_CheckVersionFail, ref checkUpdateCallback);
                break;
            case ESteps.UpdateVersion:
                if (StartOrPoll(ref updateVersionOperation, static () => new(), "BeginUpdate", "OnUpdateDone") is { } update)
                    End(update, UpdateControlState.CC_UpdateVersionFailed, ref cfgResUpdateCallback);
                break;
        }

        if (isReChecking && StartOrPoll(ref reCheckVersionOperation, static () => new(), "ReCheckRemoteVersion", "ReCheckRemoteVersionDone") is { } reCheck)
            End(reCheck);
    }

    /// <summary>Shows the dialog of a failed update, whose button restarts the program.</summary>
    internal static void ShowUpdateFailure(string error) => Show(UpdateControlState.CC_UpdateVersionFailed, (Action)ResetApp, error);

    /// <summary>Shows a dialog without a reason, whose button restarts the program.</summary>
    internal static void ShowRestart() => Show(UpdateControlState.CC_ResetApp, (Action)ResetApp);

    /// <summary>Runs a step without which the game can't start. If it throws, the exception is logged and the dialog of a failed update appears.</summary>
    internal static void RunOrShowFailure(Action step)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            Log.Exception(e);
            ShowUpdateFailure(e.Message);
        }
    }

    private static void LogStep(string step) => Log.Info($"{CommonDefine.HOTUPDATE} HotUpdateManager, ESteps:{step}");

    private static void ResetApp()
    {
        GameVersion.Clear();
        RestartApp();
    }

    // The dialog has closed: if the restart fails, the player needs another one.
    private static void RestartApp() => RunOrShowFailure(StageTools.Restart);

    private static void Show(UpdateControlState state, params object?[] args)
    {
        SystemLangMrg.EnsureLang();
        if (UpdateUIController.instance is { } ui)
            ui.ShowMessage(state, args);
        else
            Log.Error($"There is no UpdateUIController to show {state}: {string.Join(", ", args.Where(static arg => arg is not Delegate))}");
    }

    /// <summary>Starts the operation on the first call and polls it afterwards. Returns it once it is done, else null.</summary>
    private static T? StartOrPoll<T>(ref T? operation, Func<T> make, string begun, string ended) where T : HotUpdateBaseOperation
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

    /// <summary>Aborts the running step, whose late result would otherwise change the versions under the new one.</summary>
    private void Begin(ESteps next)
    {
        checkVersionOperation?.SetAbort();
        updateVersionOperation?.SetAbort();
        (checkVersionOperation, updateVersionOperation) = (null, null);
        (steps, err) = (next, "");
    }

    private void End(ReCheckVersionOperation operation)
    {
        isReChecking = false;
        if (steps != ESteps.None)
            return;
        err = operation.Error;
        if (operation.Status == EOperationStatus.Failed)
            Show(UpdateControlState.CC_CheckVersionFail, (Action)ResetApp, err);
        else if (operation.IsAnyVersionChanged())
            Show(UpdateControlState.CC_RestartApp, (Action)RestartApp);
    }

    /// <summary>Clears the step before invoking its callback, because the callback may start the next step.</summary>
    private void End(AsyncOperationBase operation, UpdateControlState failed, ref Action<bool, string?>? callback)
    {
        (steps, err) = (ESteps.None, operation.Error);
        Action<bool, string?>? done = Callbacks.Take(ref callback);
        if (operation.Status == EOperationStatus.Failed)
            Show(failed, (Action)ResetApp, err);
        else
            Callbacks.Run(done, err, static (callback, error) => callback(error.Length == 0, error));
    }

    // A button press hides the dialog, so show it again for a player who returns from the store.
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

    private void EndAppUpdate() => Callbacks.RunOnce(ref appUpdateCallback, false, static (callback, isNewer) => callback(isNewer, null));
}
