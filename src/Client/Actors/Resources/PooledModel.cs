using Engine.Animation;
using Engine.Rendering;
using Engine.Scene;
using SlotAnimUtil;

namespace QUON.Common;

/// <summary>
/// Remembers what the client's own classes change on a pooled model or effect, so that it looks new to the next owner. What scripts do to it, such as hiding
/// a part in <c>OnStarted</c>, stays.
/// </summary>
internal sealed class PooledModel : StageBehaviour
{
    private readonly List<Action> restore = [];
    private readonly HashSet<Transform> guests = [];

    // Renderers and animators. Games hide a character, or stop its animator when it dies, and return it like that.
    private readonly List<Component> shown = [];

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
    public void AddGuest(Transform guest) => guests.Add(guest);

    // A script of the game on the model may have hidden a part for good. Without one, only the owner can have hidden it.
    protected override void OnStarted()
    {
        if (SceneObject.GetAllBelow<StageBehaviour>(inactive: true).Any(script => script.GetType().Assembly != GetType().Assembly))
            shown.RemoveAll(static part => !part.Enabled);
    }

    private void Record()
    {
        shown.AddRange(SceneObject.GetAllBelow<Component>(inactive: true).Where(static part => part is Renderer or Animator && part.Enabled));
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
        Keep(static (Animator animator) => (animator.Controller, animator.Speed, animator.MovesRoot),
            static (animator, state) => (animator.Controller, animator.Speed, animator.MovesRoot) = state);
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
        shown.ForEach(static part => part.OrNull()?.Enabled = true);
    }
}
