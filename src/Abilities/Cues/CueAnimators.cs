using Engine.Animation;

namespace GAS.Runtime;

/// <summary>Finds the animator that a cue drives.</summary>
internal static class CueAnimators
{
    /// <summary>On the owner's descendant at this path, or with children also below it. Without one it says what is wrong with the cue.</summary>
    public static Animator? Find(AbilitySystemComponent? owner, string? path, bool includeChildren, GameplayCue cue, bool isNeeded = true)
    {
        Transform? place = owner?.Transform.Find(path ?? "");
        Animator? animator = includeChildren ? FindBelow(place?.SceneObject) : place?.SceneObject.Get<Animator>();
        if (animator != null)
            return animator;
        string text = $"Animator is null. Please check the cue asset: {cue.Name}, AnimatorRelativePath: {path}, IncludeChildrenAnimator: {includeChildren}";
        if (isNeeded)
            Log.Error(text, cue);
        else
            Log.Warning(text, cue);
        return null;
    }

    /// <summary>The first one on the object or below it. One that is seen comes before one that isn't yet.</summary>
    public static Animator? FindBelow(SceneObject? root) => root?.GetBelow<Animator>() ?? root?.GetBelow<Animator>(inactive: true);

    /// <summary>Plays a state; one that runs already goes on, unless it is to play from its beginning.</summary>
    public static void Play(Animator? animator, string state, bool fromBeginning = false)
    {
        if (animator == null)
            return;
        // Nothing leads out of a state that has come to its end, so the second use of a skill would show nothing.
        bool hasEnded = animator.State == NameHash.Of(state) && animator is { InTransition: false, IsLooping: false, NormalizedTime: >= 1 };
        animator.Play(state, fromBeginning || hasEnded ? 0 : null);
    }
}
