using Engine.Application;
using Engine.Rendering;
using KXSDK.Account;
using QUON.Common;

/// <summary>Hooks through which the built-in code calls the game's code. The game sets them once it is loaded.</summary>
public static class Bridge_AOT
{
    /// <summary>Adds an effect to a model and returns its handle. Arguments: effect ID, model, rotation, particle type, layer.</summary>
    public static Func<int, IModelCommonBase, Quaternion, EParticleType, int, int>? AddFxByEffectID4ActorFunc;
    /// <summary>Creates a model. Arguments: resource path, scale, priority, layer, whether a placeholder may be shown.</summary>
    public static Func<string, float, int, int, bool, ActorInstance>? CreateSimpleActorInstanceFunc;
    public static Action<IModelCommonBase>? RemoveActorFxFunc;
    public static Func<Camera>? GetActualMainCameraFunc;
    /// <summary>Returns the base parameters of frame analytics events, as a JSON object.</summary>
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

    // The next four methods throw if their hook is not set; the game sets them before any built-in code needs them.

    public static int AddFxByEffectID4Actor(int effectID, IModelCommonBase actor, Quaternion rot, EParticleType particle_type, int layer) =>
        AddFxByEffectID4ActorFunc!(effectID, actor, rot, particle_type, layer);

    public static ActorInstance CreateSimpleActorInstance(string resPath, float scale, int priority, int layer, bool use_fake) =>
        CreateSimpleActorInstanceFunc!(resPath, scale, priority, layer, use_fake);

    public static void RemoveActorFx(IModelCommonBase modelCommonBase) => RemoveActorFxFunc!(modelCommonBase);

    public static Camera GetActualMainCamera() => GetActualMainCameraFunc!();

    public static void SDK_AccountCallbackFunc(AccountHandlerType type, KXAccountResult sdk_result)
    {
        if (SDK_AccountCallback != null)
            Callbacks.Run(ref SDK_AccountCallback, (type, sdk_result), static (callback, result) => callback(result.type, result.sdk_result));
        else
            Log.Error("KXSDK SDK_AccountCallback is null, please check if the callback is set correctly.");
    }
}
