using Engine.Scene;

/// <summary>Tweeners that start together on the timeline of a <see cref="UIPlayTween"/>.</summary>
[Stored]
public sealed class UITweenData
{
    /// <summary>The group's start time on the timeline, in seconds.</summary>
    public float delay;
    /// <summary>The object that <see cref="UIPlayTween.UpdateTweenList"/> searches for tweeners, including its descendants.</summary>
    public SceneObject? tweenTarget;
    /// <summary>The tweeners to play, set in the content or by <see cref="UIPlayTween.UpdateTweenList"/>.</summary>
    public List<UITweener> tweenList = [];
}
