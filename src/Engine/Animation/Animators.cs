using Engine.Application;
using Engine.Scene;

namespace Engine.Animation;

/// <summary>Steps the active animators once per frame.</summary>
internal sealed class Animators(Clocks clocks, SceneTree tree)
{
    private readonly CreationList<Animator> animators = new();

    public SceneTree Tree => tree;

    public void Add(Animator animator) => animators.Add(animator);

    public void Remove(Animator animator) => animators.Remove(animator);

    public void Run() => animators.Visit(clocks.Delta, static (animator, seconds) =>
    {
        if (!animator.IsPendingDestroy)
            animator.Step(seconds, isOwnFrame: true);
    });
}
