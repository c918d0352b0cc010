namespace GAS.Runtime;

/// <summary>Shows a visual effect by cloning a template.</summary>
public class CueVFX : GameplayCueDurational
{
    public SceneObject? VfxTemplate;

    /// <summary>Whether the clone is parented to the owner. If not, <see cref="Offset"/> is its world position.</summary>
    public bool IsAttachToTarget = true;
    public Vector3 Offset;

    /// <summary>Euler angles in degrees.</summary>
    public Vector3 Rotation;
    public Vector3 Scale = Vector3.One;

    /// <summary>Whether the clone is visible as soon as it is added, before the gameplay effect activates. On a timeline it never shows otherwise.</summary>
    public bool ActiveWhenAdded;

    public override GameplayCueDurationalSpec CreateSpec(GameplayCueParameters parameters) => new CueVFXSpec(this, parameters);
}
