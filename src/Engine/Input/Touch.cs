namespace Engine.Input;

/// <summary>One finger's contact with the screen.</summary>
public record struct Touch
{
    /// <summary>The finger's number from 0 to 9, stable for the duration of the touch.</summary>
    public int Finger;
    /// <summary>The position in screen pixels from the bottom left.</summary>
    public Vector2 Position;
    /// <summary>The movement since the previous frame, in pixels.</summary>
    public Vector2 Delta;
    /// <summary>The radius of the contact area.</summary>
    public Vector2 Radius;
    /// <summary>The number of consecutive taps: 2 for a double tap.</summary>
    public int TapCount;
    /// <summary>What happened to the touch in this frame.</summary>
    public TouchPhase Phase;
    /// <summary>The pressure from 0 to 1.</summary>
    public float Pressure;
}

/// <summary>What happened to a touch in a frame.</summary>
public enum TouchPhase
{
    /// <summary>No touch.</summary>
    None,
    /// <summary>The finger touched the screen.</summary>
    Began,
    /// <summary>The finger moved.</summary>
    Moved,
    /// <summary>The finger was lifted.</summary>
    Ended,
    /// <summary>The system cancelled the touch, or the window lost focus.</summary>
    Canceled,
    /// <summary>The finger is down and has not moved.</summary>
    Stationary,
}
