using Engine.Scene;

namespace QUON.Common;

/// <summary>Tells the <see cref="ParticleInstance"/> on its object when that is hidden and shown. The instance itself is mostly disabled.</summary>
internal sealed class ParticleVisibility : StageBehaviour
{
    private ParticleInstance? effect;

    protected override void OnCreated() => effect = SceneObject.Get<ParticleInstance>();

    protected override void OnEnabled()
    {
        if (effect != null)
            effect.Shown();
    }

    protected override void OnDisabled()
    {
        if (effect != null)
            effect.Hidden();
    }
}
