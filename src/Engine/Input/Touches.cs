using Engine.Application;

namespace Engine.Input;

/// <summary>The fingers on the screen, as they are in this frame.</summary>
public static class Touches
{
    /// <summary>All of them; one that has just ended is still there. The held left mouse button is finger 0.</summary>
    public static IReadOnlyList<Touch> Active => Module<InputState>.Current.Touches;
}
