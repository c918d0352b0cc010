namespace Engine.Input;

/// <summary>A finger on the screen.</summary>
public record struct Touch
{
    /// <summary>The finger's number while it touches.</summary>
    public int Finger;
    /// <summary>Its place on the screen.</summary>
    public Vector2 Position;
    /// <summary>How far it has moved since the last frame.</summary>
    public Vector2 Delta;
    /// <summary>The size of the touched spot.</summary>
    public Vector2 Radius;
    /// <summary>How many times it has tapped there in a row.</summary>
    public int TapCount;
    /// <summary>What it does.</summary>
    public TouchPhase Phase;
    /// <summary>How hard it presses, 0 to 1.</summary>
    public float Pressure;
}

/// <summary>What a finger does in a frame.</summary>
public enum TouchPhase
{
    /// <summary>Nothing.</summary>
    None,
    /// <summary>It has come down.</summary>
    Began,
    /// <summary>It has moved.</summary>
    Moved,
    /// <summary>It has left.</summary>
    Ended,
    /// <summary>The system has taken it over.</summary>
    Canceled,
    /// <summary>It rests.</summary>
    Stationary,
}
