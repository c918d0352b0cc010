/// <summary>
/// Maps engine touch phases to the game's by name, not by number; a phase without its own case
/// becomes Canceled.
/// </summary>
public static class TouchPhaseExtend
{
    public static TouchPhase ConvertTouchPhase(this Engine.Input.TouchPhase phase) => phase switch
    {
        Engine.Input.TouchPhase.Began => TouchPhase.Began,
        Engine.Input.TouchPhase.Moved => TouchPhase.Moved,
        Engine.Input.TouchPhase.Stationary => TouchPhase.Stationary,
        Engine.Input.TouchPhase.Ended => TouchPhase.Ended,
        _ => TouchPhase.Canceled,
    };
}
