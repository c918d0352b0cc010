using Engine.Scene;

namespace Engine.Animation;

/// <summary>A movement of bones over time.</summary>
public sealed class MotionClip : EngineObject
{
    internal MotionClip() { }

    /// <summary>Its length in seconds.</summary>
    public float Length { get; internal set; }

    /// <summary>Whether it begins again at its end.</summary>
    public bool Loops { get; internal set; }

    /// <summary>The calls that it makes while it plays, for all who play it.</summary>
    public List<ClipEvent> Events { get; } = [];
}

/// <summary>A call that a clip makes on the animated object.</summary>
/// <param name="Time">When, in seconds of the clip.</param>
/// <param name="Method">What is called.</param>
/// <param name="Argument">What it is given.</param>
public record struct ClipEvent(float Time, string Method, object? Argument);
