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

    /// <summary>The scale of the VFX. Always set it, since the default is 0.</summary>
    public Vector3 scale;

    /// <summary>Whether the VFX shows. If false, only game code can switch it on.</summary>
    public bool activeWhenAdded;

    /// <summary>If true, the VFX is destroyed when the clip ends; otherwise when its particles and sounds have ended.</summary>
    public bool disableWhenClipEnd;
}
