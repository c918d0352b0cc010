using Engine.Application;

namespace Engine.Input;

/// <summary>The mouse, as it is in this frame. Buttons: 0 left, 1 right, 2 middle.</summary>
public static class Mouse
{
    /// <summary>Whether there is one.</summary>
    public static bool IsPresent => State.HasMouse;
    /// <summary>Its place on the screen.</summary>
    public static Vector2 Position => State.MousePosition;
    /// <summary>How far it has moved since the last frame.</summary>
    public static Vector2 Delta => State.MouseDelta;
    /// <summary>How far the wheel has turned since the last frame; y is up.</summary>
    public static Vector2 Wheel => State.Wheel;
    /// <summary>Whether a button is down.</summary>
    public static bool Held(int button) => State.Buttons.Held(button);
    /// <summary>Whether a button has gone down since the last frame.</summary>
    public static bool Pressed(int button) => State.Buttons.Pressed(button);
    /// <summary>Whether a button has gone up since the last frame.</summary>
    public static bool Released(int button) => State.Buttons.Released(button);

    private static InputState State => Module<InputState>.Current;
}
