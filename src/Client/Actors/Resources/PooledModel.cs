using Engine.Animation;
using Engine.Rendering;
using Engine.Scene;
using SlotAnimUtil;
using varn;

namespace QUON.Common;

/// <summary>
/// Remembers what the client's own classes change on a pooled model or effect, so that it looks new to the next owner. What scripts do to it, such as hiding
/// a part in <c>OnStarted</c>, stays.
/// </summary>
internal sealed class PooledModel : StageBehaviour
{
    private readonly List<Action> restore = [];
    private readonly HashSet<Transform> guests = [];

    private readonly int unloadsBefore = VarnSystemImpl.ForcedUnloads;

    // Those that are enabled on a new clone.
    private readonly List<Renderer> renderers = [];

    /// <summary>Call with every clone that is handed out, once it is active.</summary>
    public static SceneObject? Track(SceneObject? clone)
    {
        if (clone == null)
            return null;
        if (clone.Get<PooledModel>() is not { } model)
            clone.Add<PooledModel>().Record();
        // Only its last owner can have hidden all of it. While anything is visible, the rest may have been hidden by scripts.
        else if (!model.renderers.Exists(static renderer => renderer.IsActive))
            model.renderers.ForEach(static renderer => renderer.OrNull()?.Enabled = true);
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
        if (clone.Get<PooledModel>() is not { } model)
            return;
        model.Restore();
        // The next owner would get a model without its meshes and materials.
        if (model.unloadsBefore != VarnSystemImpl.ForcedUnloads)
            EngineObject.Destroy(clone);
    }

    /// <summary>Call with whatever is attached to a model. What still hangs there when the model is returned waits, hidden, until it is used again.</summary>
    public void AddGuest(Transform guest) => guests.Add(guest);

    private void Record()
    {
        renderers.AddRange(SceneObject.GetAllBelow<Renderer>(inactive: true).Where(static renderer => renderer.Enabled));
        var (position, rotation, scale) = (Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale);
        restore.Add(() => (Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale) = (position, rotation, scale));
        Keep(static (Transform part) => part.SceneObject.Layer, static (part, layer) => part.SceneObject.Layer = layer);
        Keep(static (Renderer renderer) => (renderer.SharedMaterials, renderer.Order, renderer.CastsShadows), static (renderer, look) =>
        {
            (renderer.SharedMaterials, renderer.Order, renderer.CastsShadows) = look;
            renderer.WriteBlock(null);
        });
        Keep(static (DrawnSprite sprite) => sprite.Color, static (sprite, color) => sprite.Color = color);
        Keep(static (DrawnLine line) => (line.StartColor, line.EndColor), static (line, colors) => (line.StartColor, line.EndColor) = colors);
        Keep(static (Animator animator) => (animator.Controller, animator.Speed, animator.MovesRoot, animator.Enabled),
            static (animator, state) => (animator.Controller, animator.Speed, animator.MovesRoot, animator.Enabled) = state);
        Keep(static (AnimationInstancing player) => player.Enabled, static (player, isEnabled) => player.Enabled = isEnabled);
    }

    private void Keep<TPart, TLook>(Func<TPart, TLook> read, Action<TPart, TLook> write) where TPart : Component
    {
        foreach (TPart part in SceneObject.GetAllBelow<TPart>(inactive: true))
        {
            TLook look = read(part);
            restore.Add(() =>
            {
                if (part != null)
                    write(part, look);
            });
        }
    }

    private void Restore()
    {
        foreach (Transform guest in guests)
        {
            Transform root = RootUtility.poolRootTran;
            if (guest != null && guest.IsBelow(Transform))
                guest.SetParent(root.Find("Guests").OrNull() ?? new SceneObject("Guests", root) { Active = false }.Transform, keepWorld: false);
        }

        guests.Clear();
        restore.ForEach(static part => part());
    }
}
