using Engine.Application;

/// <summary>Unscaled time, which the game's time scale doesn't affect.</summary>
public static class RealTime
{
    private const float Usual = 0.033f;

    public static float time => Time.UnscaledNow;

    public static float deltaTime => Time.UnscaledDelta is >= 0 and var delta ? delta : Usual;
}
