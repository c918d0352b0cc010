using Engine.Animation;
using Engine.Particles;
using Engine.Rendering;
using Engine.Scene;
using SlotAnimUtil;

namespace QUON.Common;

/// <summary>Remembers how a pooled model or effect looked when it was new, so that no owner sees what the last one changed.</summary>
internal sealed class PooledModel : StageBehaviour
{
    private readonly List<Action> restore = [];
    private readonly List<Transform> guests = [];

    /// <summary>Call with every clone that is handed out; only the first call records anything.</summary>
    public static SceneObject? Track(SceneObject? clone)
    {
        if (clone != null && clone.Get<PooledModel>() is null)
            clone.Add<PooledModel>().Record();
        return clone;
    }

    /// <summary>Hides a clone that its owner returns, and makes it look new.</summary>
    public static void Reset(SceneObject clone)
    {
        clone.Recycle();
        // Hooks of what hangs on it may have destroyed it.
        if (clone == null)
            return;
        clone.Get<CharacterAniEvent>()?.ClearAniEvent();
        clone.Get<SlotAnimControl>()?.ForgetOwner();
        clone.Get<AnimationInstancing>()?.ForgetOwner();
        clone.Get<PooledModel>()?.Restore();
    }

    /// <summary>Call with whatever is attached to a model. What still hangs there when the model is returned waits, hidden, until it is used again.</summary>
    public void AddGuest(Transform guest)
    {
        guests.RemoveAll(IsGone);
        guests.Add(guest);
    }

    private bool IsGone(Transform guest) => guest == null || !guest.IsBelow(Transform);

    private static Action PoseOf(Transform part, Transform? parent)
    {
        var (position, rotation, scale) = (part.LocalPosition, part.LocalRotation, part.LocalScale);
        var (isActive, layer) = (part.SceneObject.Active, part.SceneObject.Layer);
        return () =>
        {
            if (part == null)
                return;
            // The pool places and activates the root itself.
            if (parent != null)
            {
                part.SetParent(parent, keepWorld: false);
                part.SceneObject.Active = isActive;
            }

            (part.LocalPosition, part.LocalRotation, part.LocalScale) = (position, rotation, scale);
            part.SceneObject.Layer = layer;
        };
    }

    private void Record()
    {
        foreach (Transform part in SceneObject.GetAllBelow<Transform>(inactive: true))
            restore.Add(PoseOf(part, part == Transform ? null : part.Parent));
        foreach (Renderer renderer in SceneObject.GetAllBelow<Renderer>(inactive: true))
            restore.Add(LookOf(renderer));
        foreach (Animator animator in SceneObject.GetAllBelow<Animator>(inactive: true))
        {
            var (isEnabled, controller, speed, movesRoot) = (animator.Enabled, animator.Controller, animator.Speed, animator.MovesRoot);
            restore.Add(() =>
            {
                if (animator != null)
                    (animator.Enabled, animator.Controller, animator.Speed, animator.MovesRoot) = (isEnabled, controller, speed, movesRoot);
            });
        }
    }

    private static Action LookOf(Renderer renderer)
    {
        var (isEnabled, materials, order, castsShadows) = (renderer.Enabled, renderer.SharedMaterials, renderer.Order, renderer.CastsShadows);
        var (start, end) = renderer switch
        {
            DrawnSprite sprite => (sprite.Color, sprite.Color),
            DrawnLine line => (line.StartColor, line.EndColor),
            _ => default,
        };
        bool plays = renderer is ParticleEmitter { PlaysOnActivation: true };
        return () =>
        {
            if (renderer == null)
                return;
            (renderer.Enabled, renderer.SharedMaterials, renderer.Order, renderer.CastsShadows) = (isEnabled, materials, order, castsShadows);
            renderer.WriteBlock(null);
            if (renderer is DrawnSprite sprite)
                sprite.Color = start;
            else if (renderer is DrawnLine line)
                (line.StartColor, line.EndColor) = (start, end);
            else if (renderer is ParticleEmitter emitter)
                emitter.PlaysOnActivation = plays;
        };
    }

    private void Restore()
    {
        foreach (Transform guest in guests)
        {
            Transform root = RootUtility.poolRootTran;
            if (!IsGone(guest))
                guest.SetParent(root.Find("Guests").OrNull() ?? new SceneObject("Guests", root) { Active = false }.Transform, keepWorld: false);
        }

        guests.Clear();
        restore.ForEach(static part => part());
    }
}
