using System.Collections;
using Engine.Application;
using Game.AOT;
using KXSDK;
using KXSDK.Account;
using KXSDK.Common;
using KXSDK.Interface;
using QUON.Common;
using QUON.HotUpdate;

/// <summary>Sets up the device, initializes the platform SDK and shows the loading screen. If the SDK fails, startup ends here with a dialog.</summary>
public class GameStartState : FSMState
{
    private static readonly Action<AccountHandlerType, KXAccountResult> accountHandler = static (type, result) =>
    {
        Log.Info($"KXSDK SDK_AccountCallbackFunc handler type = {type}, result = {result}");
        Bridge_AOT.SDK_AccountCallbackFunc(type, result);
    };

    private static readonly Action<KXResult> exitHandler = static result => Log.Info($"[Demo] exit callback = {result}");

    public GameStartState(int id) : base(id) => nextStateID = GameStateId.GameHotUpdate;

    // False when the native side reports another initialization while the game runs.
    private bool IsCurrent => GetStateMachine()?.GetCurrentState() == this;

    public static void PlayGameCG(bool force) { }

    public override void OnEnter()
    {
        Log.Info("GameStartState OnEnter");
        LeveledLog.Normal($"DeviceID : {DeviceUtils.GetDeviceInfo()}");
        SDKtoLua.SentBIEvent(BIEvent.BI_Event_GameStartStateEnterBegin);
        LeveledLog.Level = 1;
        App.RunInBackground = true;
        App.KeepAwake = true;
        ResourcePath.OnAssetFileExist = PluginTool.instance.AssetFileExist;
        BaseUtil.SetResolution();
        SDKtoLua.SentBIEvent(BIEvent.BI_Event_GameStartStateEnterFinish);
        Launcher.Instance!.StartRoutine(InitStart());
        PerformanceTime.LogStep("AOT GameStartState OnEnter");
    }

    private IEnumerator InitStart()
    {
        yield return null;
        HotUpdateManager.RunOrShowFailure(InitSDK);
        PerformanceTime.LogStep("AOT GameStartState InitStart over");
    }

    private void InitSDK()
    {
        SDKtoLua.SentBIEvent(BIEvent.BI_Event_InitSDKBegin);
        QuonSDK.Instance.Init(InitSDKCallBack);
        QuonSDK.Instance.AddAccountHandler(accountHandler);
        QuonSDK.Instance.AddExitHandler(exitHandler);
    }

    private void InitSDKCallBack(KXResult res)
    {
        if (!IsCurrent)
        {
            Log.Warning($"The platform SDK reports another initialization, which is ignored: {res.Code}");
            return;
        }

        if (res.Code != KXCode.Success)
        {
            Log.Error($"Init sdk error!!! {res.Code}");
            SDKtoLua.SentBIEvent(BIEvent.BI_Event_InitSDKFail, new() { ["error"] = res.Code });
            HotUpdateManager.ShowRestart();
            return;
        }

        SDKtoLua.SentBIEvent(BIEvent.BI_Event_InitSDKSuccess);
        Log.Info($"KXSDK InitSDKCallBack re.code = {res.Code}");
        Launcher.Instance!.StartRoutine(InitStart2());
    }

    private IEnumerator InitStart2()
    {
        SDKtoLua.SentBIEvent(BIEvent.BI_Event_LoadingBegin);
        Callbacks.Run(static () => LoadingController.Instance?.Show(loadingScene: false, LoadingController.ELoadingType.StaticUI));
        yield return null;
        HotUpdateManager.RunOrShowFailure(Finish);
    }

    private void Finish()
    {
        if (!IsCurrent)
            return;
        DeviceInfo.InitBIDeviceInfo();
        if (QuonSDK.Instance.GetPackageInfo() is not { } package)
        {
            LeveledLog.Error("KXPackageInfo is null ~!!!!!!");
            HotUpdateManager.ShowRestart();
            return;
        }

        GameVersion.SetChannel(package.channel);
        SystemLangMrg.SetDefaultLang(SystemLangMrg.GetSaveLang());
        FinishState();
        PerformanceTime.LogStep("AOT GameStartState InitStart2 over");
    }
}
