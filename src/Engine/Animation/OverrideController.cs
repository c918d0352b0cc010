namespace Engine.Animation;

/// <summary>The states of another controller, with other clips.</summary>
public sealed class OverrideController : AnimationController
{
    private readonly Dictionary<string, MotionClip?> clips = [];

    /// <summary>Where the states come from.</summary>
    public AnimationController? Base { get; set; }

    /// <summary>The clip that plays in place of the one with this name; null for that one itself.</summary>
    public MotionClip? this[string placeholder]
    {
        get => clips.GetValueOrDefault(placeholder);
        set => clips[placeholder] = value;
    }
}
