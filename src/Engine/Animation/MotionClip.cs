using Engine.Scene;

namespace Engine.Animation;

/// <summary>A skeletal animation: keyframes for bones, which are matched by name.</summary>
public sealed class MotionClip : EngineObject
{
    internal MotionClip(string name, float length, bool loops, BoneTrack[] tracks)
    {
        Name = name;
        Length = length;
        Loops = loops;
        Tracks = tracks;
    }

    /// <summary>The duration in seconds.</summary>
    public float Length { get; }

    public bool Loops { get; }

    /// <summary>The events raised during playback. The list is shared by all animators that play this clip.</summary>
    public List<ClipEvent> Events { get; } = [];

    internal BoneTrack[] Tracks { get; }

    internal override EngineObject CopyAsset()
    {
        var copy = new MotionClip(Name + "(Clone)", Length, Loops, Tracks);
        copy.Events.AddRange(Events);
        return copy;
    }
}

/// <summary>A method call that a clip makes on the animator's object during playback.</summary>
/// <param name="Time">The position in the clip, in seconds.</param>
/// <param name="Method">The name of the method to invoke on the object's components.</param>
/// <param name="Argument">The method's argument, or null.</param>
public record struct ClipEvent(float Time, string Method, object? Argument);
