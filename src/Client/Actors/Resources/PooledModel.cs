using Engine.Animation;
using Engine.Rendering;
using Engine.Scene;
using SlotAnimUtil;

namespace QUON.Common;

/// <summary>Remembers how a pooled clone was when it was new, so that the next owner inherits nothing from the last.</summary>
internal sealed class PooledModel : StageBehaviour
{
    private (Vector3 Position, Quaternion Rotation, Vector3 Scale) pose;
    private int layer;
    private RendererState[]? renderers;
    private AnimatorState? animator;

    /// <summary>Call with every clone that leaves a pool; only the first call records anything.</summary>
    public static SceneObject? Track(SceneObject? clone)
    {
        if (ObjectCommon.GetOrAddComponent<PooledModel>(clone) is { renderers: null } fresh)
            fresh.Record();
        return clone;
    }

    public static void Return(SceneObject clone, SceneObjectPool pool)
    {
        clone.Get<CharacterAniEvent>()?.ClearAniEvent();
        clone.Get<SlotAnimControl>()?.ForgetOwner();
        if (clone.Get<AnimationInstancing>() is { } player)
            Rewind(player);
        clone.Get<PooledModel>()?.Restore();
        pool.ReturnObjectToPool(clone);
    }

    private static void Rewind(AnimationInstancing player)
    {
        player.speed = 1;
        // No clip has this name, so playback stops.
        player.Play("");
        if (player.playDefaultAnim)
            player.PlayDefaultAnim();
    }

    private void Record()
    {
        pose = (Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale);
        layer = SceneObject.Layer;
        renderers = Array.ConvertAll(SceneObject.GetAllBelow<Renderer>(inactive: true), static renderer => new RendererState(renderer));
        if (SceneObject.GetBelow<Animator>() is { } found)
            animator = new AnimatorState(found);
    }

    private void Restore()
    {
        if (renderers is null)
            return;
        (Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale) = pose;
        SceneObject.Layer = layer;
        foreach (RendererState renderer in renderers)
            renderer.Restore();
        animator?.Restore();
    }

    private readonly struct RendererState(Renderer renderer)
    {
        private readonly int layer = renderer.SceneObject.Layer;
        private readonly int order = renderer.Order;
        private readonly bool castsShadows = renderer.CastsShadows;
        private readonly (Color Start, Color End) colors = renderer switch
        {
            DrawnSprite sprite => (sprite.Color, sprite.Color),
            DrawnLine line => (line.StartColor, line.EndColor),
            _ => default,
        };

        public void Restore()
        {
            if (renderer == null)
                return;
            renderer.SceneObject.Layer = layer;
            renderer.Order = order;
            renderer.CastsShadows = castsShadows;
            renderer.WriteBlock(null);
            if (renderer is DrawnSprite sprite)
                sprite.Color = colors.Start;
            else if (renderer is DrawnLine line)
                (line.StartColor, line.EndColor) = colors;
        }
    }

    private readonly struct AnimatorState(Animator animator)
    {
        private readonly AnimationController? controller = animator.Controller;
        private readonly float speed = animator.Speed;
        private readonly bool movesRoot = animator.MovesRoot;

        public void Restore()
        {
            if (animator == null)
                return;
            animator.Controller = controller;
            animator.Speed = speed;
            animator.MovesRoot = movesRoot;
        }
    }
}
