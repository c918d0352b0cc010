namespace GAS.Runtime.TrackCue;

/// <summary>Shows a visual effect of a timeline.</summary>
public class CueFx(AbilitySpec abilitySpec, params object[] customArguments)
{
    public FxClipEvent cue = null!;

    protected readonly GameplayCueParameters _parameters = new() { sourceAbilitySpec = abilitySpec, customArguments = customArguments };
    protected SceneObject? _vfxInstance;

    public AbilitySystemComponent Owner { get; } = abilitySpec.Owner;

    public void SetCue(FxClipEvent clipEvent) => cue = clipEvent;

    public virtual void SetSpeed(float speed) { }

    public virtual void OnAdd()
    {
        if (cue.fxTemplate == null)
            return;
        // A timeline that ends before its clip leaves the last use's instance behind.
        if (cue.disableWhenClipEnd)
            EngineObject.Destroy(_vfxInstance);
        Transform owner = Owner.Transform;
        if (cue.isAttachToTarget)
        {
            Transform parent = owner.Find(cue.attachedPath ?? "") ?? owner;
            _vfxInstance = EngineObject.Clone(cue.fxTemplate, parent);
            _vfxInstance.Transform.LocalPosition = cue.offset;
            _vfxInstance.Transform.LocalAngles = cue.rotation;
        }
        else
        {
            Quaternion rotation = owner.Rotation;
            _vfxInstance =
                EngineObject.Clone(cue.fxTemplate, owner.Position + Vector3.Transform(cue.offset, rotation), rotation * Rotations.FromEuler(cue.rotation));
        }

        _vfxInstance.Transform.LocalScale = cue.scale;
        if (!cue.disableWhenClipEnd)
            _vfxInstance.Add<CueFXAutoDestroy>();
        _vfxInstance.Active = cue.activeWhenAdded;
    }

    public virtual void OnRemove()
    {
        if (_vfxInstance == null)
            return;
        if (cue.disableWhenClipEnd)
            EngineObject.Destroy(_vfxInstance);
        else
            _vfxInstance.Add<CueFXAutoDestroy>();
    }

    public virtual void OnTick() { }
}
