using Engine.Animation;

namespace GAS.Runtime;

/// <summary>Finds the animator that a cue drives.</summary>
internal static class CueAnimators
{
    /// <summary>On the owner's descendant at this path, or with children also below it.</summary>
    public static Animator? Find(AbilitySystemComponent? owner, string? path, bool includeChildren)
    {
        Transform? place = owner?.Transform.Find(path ?? "");
        return includeChildren ? FindBelow(place?.SceneObject) : place?.SceneObject.Get<Animator>();
    }

    /// <summary>The first one on the object or below it. One that is seen comes before one that isn't yet.</summary>
    public static Animator? FindBelow(SceneObject? root) => root?.GetBelow<Animator>() ?? root?.GetBelow<Animator>(inactive: true);

    public static string Missing(GameplayCue cue, string? path, bool includeChildren) =>
        $"Animator is null. Please check the cue asset: {cue.Name}, AnimatorRelativePath: {path}, IncludeChildrenAnimator: {includeChildren}";
}
