using Engine.Application;

namespace Engine.Input;

/// <summary>The touch state for the current frame.</summary>
public static class Touches
{
    /// <summary>This frame's touches, including those that just ended. The left mouse button acts as finger 0. The list is reused every frame.</summary>
    public static IReadOnlyList<Touch> Active => Module<InputState>.Current.Touches;
}
