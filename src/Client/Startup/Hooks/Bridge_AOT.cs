using Engine.Application;
using Engine.Rendering;
using KXSDK.Account;
using QUON.Common;

/// <summary>What the built-in code asks of the game's code, which fills these hooks once it is there.</summary>
public static class Bridge_AOT
{
    /// <summary>Adds an effect to a model: effect, model, rotation, kind, layer; gives the effect's number.</summary>
    public static Func<int, IModelCommonBase, Quaternion, EParticleType, int, int>? AddFxByEffectID4ActorFunc;
    /// <summary>Makes a model: resource, scale, priority, layer, whether it may be a placeholder.</summary>
    public static Func<string, float, int, int, bool, ActorInstance>? CreateSimpleActorInstanceFunc;
    public static Action<IModelCommonBase>? RemoveActorFxFunc;
    public static Func<Camera>? GetActualMainCameraFunc;
    /// <summary>What each analytics event carries, as a JSON object.</summary>
    public static Func<string>? GetBIBaseParamFunc;
    public static Action<AccountHandlerType, KXAccountResult>? SDK_AccountCallback;

    static Bridge_AOT() => App.Ended += static () =>
    {
        AddFxByEffectID4ActorFunc = null;
        CreateSimpleActorInstanceFunc = null;
        RemoveActorFxFunc = null;
        GetActualMainCameraFunc = null;
        GetBIBaseParamFunc = null;
        SDK_AccountCallback = null;
    };

    // The game sets the hooks before anything built-in calls these four: a call without one is an error of the caller.

    public static int AddFxByEffectID4Actor(int effectID, IModelCommonBase actor, Quaternion rot, EParticleType particle_type, int layer) =>
        AddFxByEffectID4ActorFunc!(effectID, actor, rot, particle_type, layer);

    public static ActorInstance CreateSimpleActorInstance(string resPath, float scale, int priority, int layer, bool use_fake) =>
        CreateSimpleActorInstanceFunc!(resPath, scale, priority, layer, use_fake);

    public static void RemoveActorFx(IModelCommonBase modelCommonBase) => RemoveActorFxFunc!(modelCommonBase);

    public static Camera GetActualMainCamera() => GetActualMainCameraFunc!();

    public static void SDK_AccountCallbackFunc(AccountHandlerType type, KXAccountResult sdk_result)
    {
        if (SDK_AccountCallback != null)
            SDK_AccountCallback(type, sdk_result);
        else
            Log.Error("KXSDK SDK_AccountCallback is null, please check if the callback is set correctly.");
    }
}
