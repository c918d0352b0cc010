using Engine.Application;
using Engine.Scene;

namespace Engine.Animation;

/// <summary>The animators that are active.</summary>
internal sealed class Animators(Clocks clocks, SceneTree tree)
{
    private readonly CreationList<Animator> animators = new();

    public SceneTree Tree => tree;

    public void Add(Animator animator) => animators.Add(animator);

    public void Remove(Animator animator) => animators.Remove(animator);

    public void Run()
    {
        for (int i = 0; i < animators.Count;)
        {
            if (animators[i] is not { IsDoomed: false } animator)
            {
                i++;
                continue;
            }

            try
            {
                animator.Step(clocks.Delta, isOwnFrame: true);
            }
            catch (Exception e)
            {
                Log.Exception(e, animator);
            }

            i = animators.After(animator, i);
        }

        animators.CloseHoles();
    }
}
