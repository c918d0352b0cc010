using GAS.Runtime;

[Stored]
public class FxClipEvent : ClipEventBase
{
    public SceneObject? fxTemplate;
    public bool isAttachToTarget;

    /// <summary>The child of the owner to which it is attached; empty for the owner itself.</summary>
    public string attachedPath = "";
    public Vector3 offset;
    public Vector3 rotation;
    public Vector3 scale;
    public bool activeWhenAdded;

    /// <summary>Whether it goes with its clip; otherwise when its particles are gone.</summary>
    public bool disableWhenClipEnd;
}
