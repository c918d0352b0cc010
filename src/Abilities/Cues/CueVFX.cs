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

public class CueVFXSpec(CueVFX cue, GameplayCueParameters parameters) : GameplayCueDurationalSpec<CueVFX>(cue, parameters)
{
    private SceneObject? vfxInstance;

    public void SetVisible(bool visible)
    {
        if (vfxInstance != null)
            vfxInstance.Active = visible;
    }

    public override void SetSpeed(float speed) { }

    public override void OnAdd()
    {
        if (cue.VfxTemplate == null)
            return;
        vfxInstance = cue.IsAttachToTarget
            ? EngineObject.Clone(cue.VfxTemplate, Owner!.Transform)
            : EngineObject.Clone(cue.VfxTemplate, Owner!.Transform.Position, Quaternion.Identity);
        Transform transform = vfxInstance.Transform;
        transform.LocalPosition = cue.Offset;
        transform.LocalAngles = cue.Rotation;
        transform.LocalScale = cue.Scale;
        vfxInstance.Active = cue.ActiveWhenAdded;
    }

    public override void OnRemove() => EngineObject.Destroy(vfxInstance);

    public override void OnGameplayEffectActivate() => SetVisible(true);

    public override void OnGameplayEffectDeactivate() => SetVisible(false);

    public override void OnTick() { }
}
