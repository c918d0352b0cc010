namespace GAS.Runtime;

/// <summary>Shows a copy of a template.</summary>
public class CueVFX : GameplayCueDurational
{
    public SceneObject? VfxTemplate;

    /// <summary>Whether it follows the owner. If not, <see cref="Offset"/> is its place in the world.</summary>
    public bool IsAttachToTarget = true;
    public Vector3 Offset;

    /// <summary>In degrees.</summary>
    public Vector3 Rotation;
    public Vector3 Scale = Vector3.One;

    /// <summary>Whether it shows before the effect is active.</summary>
    public bool ActiveWhenAdded;

    public override GameplayCueDurationalSpec CreateSpec(GameplayCueParameters parameters) => new CueVFXSpec(this, parameters);
}
