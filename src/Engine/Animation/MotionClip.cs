using Engine.Scene;

namespace Engine.Animation;

/// <summary>A movement of bones over time.</summary>
public sealed class MotionClip : EngineObject
{
    internal MotionClip(string name, float length, bool loops, BoneTrack[] tracks)
    {
        Name = name;
        (Length, Loops, Tracks) = (length, loops, tracks);
    }

    /// <summary>Its length in seconds.</summary>
    public float Length { get; }

    /// <summary>Whether it begins again at its end.</summary>
    public bool Loops { get; }

    /// <summary>The calls that it makes while it plays, for all who play it.</summary>
    public List<ClipEvent> Events { get; } = [];

    internal BoneTrack[] Tracks { get; }

    internal override EngineObject CopyAsset()
    {
        var copy = new MotionClip(Name + "(Clone)", Length, Loops, Tracks);
        copy.Events.AddRange(Events);
        return copy;
    }
}

/// <summary>A call that a clip makes on the animated object.</summary>
/// <param name="Time">When, in seconds of the clip.</param>
/// <param name="Method">What is called.</param>
/// <param name="Argument">What it is given.</param>
public record struct ClipEvent(float Time, string Method, object? Argument);
