using Engine.Application;
using Game.AOT;
using QUON.Common;
using QUON.HotUpdate;
using varn;

/// <summary>Runs the update: version check, application update, packages, then the game's code. Each step starts work and waits for its callback.</summary>
public class GameHotUpdateState(int id) : FSMState(id)
{
    private const float RetryDelay = 1;
    private const int MaxTries = 15;

    private ESteps steps;
    private bool isStepDone;
    private int revision;
    // Not empty while the current step is being retried: then neither its start nor the same error is logged again.
    private string lastError = "";
    private float nextTry;
    private int failedTries;

    private enum ESteps
    {
        None = 0,
        CheckVersion = 1,
        OnCheckVersion = 2,
        AppUpdate = 3,
        OnCheckAppUpdate = 4,
        InitialBrennasset = 5,
        OnCheckInitialBrennasset = 6,
        ResUpate = 7,
        OnCheckResUpdate = 8,
        InitVantile = 9,
        OnCheckInitVantile = 10,
        Done = 11,
    }

    public override void OnEnter()
    {
        LogStep("OnEnter");
        HotUpdateManager.Instance.SetUpdateFilterTagsManager(new UpdateFilterTagsManager());
        steps = ESteps.CheckVersion;
        revision++;
        (lastError, nextTry) = ("", 0);
        SDKBIBridge.SendEventAction = SDKtoLua.SentEvent;
        SDKBIBridge.SendBIEventAction = SDKtoLua.SentBIEvent;
        PerformanceTime.LogStep("AOT GameHotUpdateState OnEnter");
    }

    /// <summary>Runs all steps that are ready. A step that throws is retried and finally shows the failure dialog; a repeated error is logged once.</summary>
    public override void OnUpdate()
    {
        if (Time.Real < nextTry)
            return;
        try
        {
            while (Advance())
            {
            }
        }
        catch (Exception e)
        {
            string error = $"{steps}: {e.Message}";
            bool isKnown = error == lastError;
            (lastError, nextTry) = (error, Time.Real + RetryDelay);
            failedTries = isKnown ? failedTries + 1 : 1;
            if (!isKnown)
                throw;
            // Don't give up while damaged code is being downloaded again, which may take long.
            if (failedTries >= MaxTries && ResourceCore.GetInstance().DownloaderMgr is not { IsLoading: true })
            {
                steps = ESteps.None;
                HotUpdateManager.ShowUpdateFailure(e.Message);
            }
        }
    }

    public override void OnExit()
    {
        HotfixManager.CopyBinaryDataToPersistentPath();
        LogStep("OnExit");
    }

    private static void LogStep(string text) => Log.Info($"{CommonDefine.HOTUPDATE} GameHotUpdateState, {text}");

    /// <summary>Runs the current step. False if nothing more can be done in this frame.</summary>
    private bool Advance()
    {
        switch (steps)
        {
            case ESteps.CheckVersion:
                ReportStep("CheckUpdate");
                HotUpdateManager.Instance.CheckVersion(StepCallback());
                return GoTo(ESteps.OnCheckVersion);
            case ESteps.OnCheckVersion when isStepDone:
                LogStep("_steps:OnCheckUpdate");
                return GoTo(ESteps.AppUpdate);
            case ESteps.AppUpdate:
                HotUpdateManager.Instance.UpdateAPP(StepCallback());
                return GoTo(ESteps.OnCheckAppUpdate);
            case ESteps.OnCheckAppUpdate when isStepDone:
                return GoTo(ESteps.InitialBrennasset);
            case ESteps.InitialBrennasset:
                ReportStep("InitialBrennasset");
                Action<bool, string?> initialized = StepCallback();
                ResourceCore.GetInstance().Initialize(() => initialized(true, null));
                return GoTo(ESteps.OnCheckInitialBrennasset);
            case ESteps.OnCheckInitialBrennasset when isStepDone:
                LogStep("_steps:OnCheckInitialBrennasset");
                return GoTo(ESteps.ResUpate);
            case ESteps.ResUpate:
                ReportStep("BeginUpate");
                Action<bool, string?> updated = StepCallback();
                HotUpdateManager.Instance.UpdateCfgRes((isNewest, error) =>
                {
                    // Now, not in the next step: loading the code takes a whole frame, and the frame before it is still drawn.
                    StartProgress.Begin(StartProgress.Step.StartGame);
                    LoadingController.SetTipsLabel(SystemLangType.GameInit);
                    updated(isNewest, error);
                });
                return GoTo(ESteps.OnCheckResUpdate);
            case ESteps.OnCheckResUpdate when isStepDone:
                return GoTo(ESteps.InitVantile);
            case ESteps.InitVantile:
                ReportStep("InitVantile", "VantileLoad.LoadAssemblies");
                Action<bool, string?> loaded = StepCallback();
                VantileLoad.GetInstance().LoadAssemblies(() => loaded(true, null));
                return GoTo(ESteps.OnCheckInitVantile);
            case ESteps.OnCheckInitVantile when isStepDone:
                return GoTo(ESteps.Done);
            case ESteps.Done:
                Finish();
                return false;
            default:
                return false;
        }
    }

    /// <summary>Returns the callback for the step that is about to start. It is ignored once another step or run has started.</summary>
    private Action<bool, string?> StepCallback()
    {
        int current = ++revision;
        isStepDone = false;
        return (_, _) => isStepDone |= current == revision;
    }

    private bool GoTo(ESteps next)
    {
        (steps, lastError) = (next, "");
        return true;
    }

    /// <summary>Logs the start of a step and sends its event, except on a retry.</summary>
    private void ReportStep(string step, string? eventName = null)
    {
        if (lastError.Length > 0)
            return;
        LogStep($"_steps:{step}");
        if (eventName != null)
            SDKtoLua.SentEvent(eventName);
    }

    private void Finish()
    {
        LogStep("_steps:Done");
        steps = ESteps.None;
        SDKtoLua.SentEvent("LocalFunction");
        // The game must start even if the video can't be stopped.
        Callbacks.Run(static () => LoadingController.Instance?.StopVideo());
        App.LoadPriority = LoadPriority.Low;
        if (LazyTagDownloadManager.CheckInstance())
            LazyTagDownloadManager.GetInstance().Restart();
        ResourceCore.GetInstance().ContinueLoads();
        OnEnterNextState();
    }

    private void OnEnterNextState()
    {
        // After an update from inside the game, the game chooses the next state.
        if (Launcher.Instance!.inited)
            return;
        nextStateID = GameStateId.GameInit;
        FinishState();
    }
}
