/*
 * Copies an engine touch into the game's Touch, field by field.
 */
using Engine.Application;

public static class TouchExtend
{
    public static Touch ConvertTouch(this Engine.Input.Touch touch) => new()
    {
        fingerId = touch.Finger,
        position = touch.Position,
        rawPosition = touch.Position,
        deltaPosition = touch.Delta,
        deltaTime = Time.Delta,
        tapCount = touch.TapCount,
        phase = touch.Phase.ConvertTouchPhase(),
        pressure = touch.Pressure,
        maximumPossiblePressure = 1,
        radius = touch.Radius.Length(),
    };
}
