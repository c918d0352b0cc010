using GAS.Runtime;

[Stored]
public class FxClipEvent : ClipEventBase
{
    public SceneObject? fxTemplate;
    public bool isAttachToTarget;

    /// <summary>The path of the owner's child to attach the VFX to; empty for the owner itself.</summary>
    public string attachedPath = "";
    public Vector3 offset;
    public Vector3 rotation;
    public Vector3 scale;
    public bool activeWhenAdded;

    /// <summary>If true, the VFX is destroyed when the clip ends; otherwise when its particles have died.</summary>
    public bool disableWhenClipEnd;
}
