namespace GAS.Runtime;

public class CueVFXSpec(CueVFX cue, GameplayCueParameters parameters) : GameplayCueDurationalSpec<CueVFX>(cue, parameters)
{
    protected SceneObject? _vfxInstance;

    public void SetVisible(bool visible)
    {
        if (_vfxInstance != null)
            _vfxInstance.Active = visible;
    }

    public override void SetSpeed(float speed) { }

    public override void OnAdd()
    {
        if (cue.VfxTemplate == null)
            return;
        // A timeline that ends before its clip leaves the last use's instance behind.
        EngineObject.Destroy(_vfxInstance);
        _vfxInstance = cue.IsAttachToTarget
            ? EngineObject.Clone(cue.VfxTemplate, Owner!.Transform)
            : EngineObject.Clone(cue.VfxTemplate, Owner!.Transform.Position, Quaternion.Identity);
        Transform transform = _vfxInstance.Transform;
        transform.LocalPosition = cue.Offset;
        transform.LocalAngles = cue.Rotation;
        transform.LocalScale = cue.Scale;
        _vfxInstance.Active = cue.ActiveWhenAdded;
    }

    public override void OnRemove() => EngineObject.Destroy(_vfxInstance);

    public override void OnGameplayEffectActivate() => SetVisible(true);

    public override void OnGameplayEffectDeactivate() => SetVisible(false);

    public override void OnTick() { }
}
