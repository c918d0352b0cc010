using Engine.Animation;

namespace GAS.Runtime;

/// <summary>Finds the animator that a cue drives.</summary>
internal static class CueAnimators
{
    /// <summary>
    /// Finds the animator at this path below the owner, optionally in that object's descendants too. Logs and returns null if there is none.
    /// </summary>
    public static Animator? Find(AbilitySystemComponent? owner, string? path, bool includeChildren, GameplayCue cue, bool isRequired = true)
    {
        Transform? root = owner.OrNull()?.Transform.Find(path ?? "");
        Animator? animator = includeChildren ? FindBelow(root?.SceneObject) : root?.SceneObject.Get<Animator>();
        if (animator != null)
            return animator;
        string text = $"Animator is null. Please check the cue asset: {cue.Name}, AnimatorRelativePath: {path}, IncludeChildrenAnimator: {includeChildren}";
        if (isRequired)
            Log.Error(text, cue);
        else
            Log.Warning(text, cue);
        return null;
    }

    /// <summary>Returns the first animator on the object or its descendants, preferring active objects to inactive ones.</summary>
    public static Animator? FindBelow(SceneObject? root) => root.OrNull()?.GetBelow<Animator>() ?? root.OrNull()?.GetBelow<Animator>(inactive: true);

    /// <summary>
    /// Plays a state. If it is already playing, <paramref name="fromBeginning"/> says whether it starts over; by default it does unless it loops.
    /// </summary>
    public static void Play(Animator? animator, string state, bool? fromBeginning = null)
    {
        if (animator == null)
            return;
        // The last use may have left the animation playing, at its end or blending into another one. Resumed there, it would show little or nothing.
        if (animator.State == NameHash.Of(state) && !animator.IsLooping)
            fromBeginning = fromBeginning != false || animator.InTransition || animator.NormalizedTime >= 1;
        animator.Play(state, fromBeginning == true ? 0 : null);
    }
}
