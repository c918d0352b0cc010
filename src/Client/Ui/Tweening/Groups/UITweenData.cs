using Engine.Scene;

/// <summary>Tweeners that start together on the timeline of a <see cref="UIPlayTween"/>.</summary>
[Stored]
public sealed class UITweenData
{
    /// <summary>Seconds on the timeline.</summary>
    public float delay;
    /// <summary>The object that holds them, itself or below it.</summary>
    public SceneObject? tweenTarget;
    public List<UITweener> tweenList = [];
}
