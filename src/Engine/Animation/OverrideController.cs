using Engine.Scene;

namespace Engine.Animation;

/// <summary>Reuses the states of another controller and replaces some of its clips.</summary>
public sealed class OverrideController : AnimationController
{
    private readonly Dictionary<string, MotionClip> clips = [];

    /// <summary>The controller that supplies the states.</summary>
    public AnimationController? Base { get; set; }

    /// <summary>The replacement for the base controller's clip of this name; null when it is not replaced.</summary>
    public MotionClip? this[string placeholder]
    {
        get => clips.GetValueOrDefault(placeholder);
        set
        {
            if (value == null)
                clips.Remove(placeholder);
            else
                clips[placeholder] = value;
        }
    }

    internal override AnimationState[] States => Base == null ? [] : Base.States;

    internal override int DefaultState => Base == null ? 0 : Base.DefaultState;

    internal override MotionClip? ClipOf(AnimationState state)
    {
        MotionClip? original = Base?.ClipOf(state);
        return original is not null && clips.TryGetValue(original.Name, out MotionClip? other) && other != null ? other : original;
    }

    internal override EngineObject CopyAsset()
    {
        var copy = new OverrideController { Name = Name + "(Clone)", Base = Base };
        foreach (var (placeholder, clip) in clips)
            copy.clips.Add(placeholder, clip);
        return copy;
    }
}
