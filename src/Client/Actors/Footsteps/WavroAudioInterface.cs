using Engine.Application;
using Engine.Scene;

namespace Footsteps;

/// <summary>The facade for an audio middleware. None is connected, so its calls are only logged and playing ids are 0.</summary>
public class WavroAudioInterface : StageBehaviour
{
    private const float TemporaryEmitterSeconds = 0.5f;

    public void InitWavro() { }

    public uint PlayEvent(string eventName, SceneObject sceneObject)
    {
        Log.Info($"播放Wavro事件: {eventName} on {sceneObject.Name}");
        return 0;
    }

    public uint PlayEventAtLocation(string eventName, Vector3 position)
    {
        Log.Info($"播放Wavro位置事件: {eventName} at {TextForm.Of(position)}");
        return 0;
    }

    /// <summary>Sets a real-time parameter on an object, or globally without one.</summary>
    public void SetRTPCValue(string parameter, float value, SceneObject? sceneObject = null) =>
        Log.Info($"设置Wavro参数: {parameter}={value} on {(sceneObject != null ? sceneObject.Name : "Global")}");

    public void SetSwitch(string switchGroup, string switchValue, SceneObject sceneObject) =>
        Log.Info($"设置Wavro开关: {switchGroup}/{switchValue} on {sceneObject.Name}");

    public void ExampleFootstepImplementation(SurfaceType surfaceType, FootstepAction action, Vector3 position)
    {
        PlayEventAtLocation("Play_Footstep", position);
        var emitter = new SceneObject("TempWavro");
        emitter.Transform.Position = position;
        SetSwitch("Surface", surfaceType.ToString(), emitter);
        SetRTPCValue("IsRunning", action == FootstepAction.Run ? 1 : 0, emitter);
        Destroy(emitter, TemporaryEmitterSeconds);
    }
}
