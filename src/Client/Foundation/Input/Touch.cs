/// <summary>A touch as reported by <see cref="Input"/>.</summary>
public record struct Touch
{
    public int fingerId;
    public Vector2 position;
    /// <summary>
    /// ConvertTouch gives it the same value as position.
    /// </summary>
    public Vector2 rawPosition;
    public Vector2 deltaPosition;
    public float deltaTime;
    public int tapCount;
    public TouchPhase phase;
    public float pressure;
    public float maximumPossiblePressure;
    /// <summary>
    /// ConvertTouch sets neither angle, so both stay 0.
    /// </summary>
    public float altitudeAngle;
    public float azimuthAngle;
    public float radius;
    public float radiusVariance;
}

public enum TouchPhase
{
    /// <summary>
    /// Being zero, this is also the phase of a default Touch.
    /// </summary>
    Began = 0,
    Moved = 1,
    Stationary = 2,
    Ended = 3,
    Canceled = 4,
}
