using Engine.Application;
using Engine.Scene;
using Game.AOT;
using QUON.HotUpdate;
using QUON.Resource;
using varn;

/// <summary>Instantiates the game's start template. Its components are the game's own code, which takes over from here.</summary>
public class GameInitState(int id) : FSMState(id)
{
    public const string InitTemplateName = "GameInit_AudioNuvo";

    private AssetRequest? request;

    public override void OnEnter()
    {
        nextStateID = GameStateId.GamePlaying;
        if (Launcher.Instance!.inited)
        {
            Log.Error("ERROR!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!");
            FinishState();
            return;
        }

        SDKtoLua.SentEvent("GameInitState_OnEnter");
        HotUpdateManager.RunOrShowFailure(() =>
        {
            request = AssetsManager.LoadAssetSync(InitTemplateName, ResourceType.ModelTemplate, Begin);
            if (request == null)
                throw new InvalidDataException($"The default package does not contain {InitTemplateName}.");
        });
        PerformanceTime.LogStep("AOT GameInitState OnEnter");
    }

    /// <summary>Shows the failure dialog if downloading the template's bundles fails, because that download would be retried forever.</summary>
    public override void OnUpdate()
    {
        if (request is not { isDone: false, IsDownloading: true } || !ResourceCore.GetInstance().IsRetryPending)
            return;
        request.RemoveCompleteCallBack(Begin);
        request.Release();
        request = null;
        HotUpdateManager.ShowUpdateFailure($"{InitTemplateName} could not be downloaded.");
    }

    public override void OnExit() => Launcher.Instance!.inited = true;

    private static void Begin(AssetRequest request) => HotUpdateManager.RunOrShowFailure(() =>
    {
        if (request.GetAsset<SceneObject>() is not { } template)
            throw new InvalidDataException($"The start template {InitTemplateName} failed to load: {request.error}");
        EngineObject.Clone(template);
    });
}
