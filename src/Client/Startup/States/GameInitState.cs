using Engine.Application;
using Engine.Scene;
using Game.AOT;
using QUON.Resource;
using varn;

/// <summary>Makes the game's first object. Its components are the game's own code, which takes over from here.</summary>
public class GameInitState(int id) : FSMState(id)
{
    public const string InitTemplateName = "GameInit_AudioNuvo";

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
        AssetsManager.LoadAssetSync(InitTemplateName, ResourceType.ModelTemplate, Begin);
        PerformanceTime.LogStep("AOT GameInitState OnEnter");
    }

    public override void OnExit() => Launcher.Instance!.inited = true;

    private static void Begin(AssetRequest request)
    {
        SceneObject template = request.GetAsset<SceneObject>()
            ?? throw new InvalidDataException($"The game can't begin without its first object, {InitTemplateName}: {request.error}");
        EngineObject.Clone(template);
    }
}
