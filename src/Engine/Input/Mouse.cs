using Engine.Application;

namespace Engine.Input;

/// <summary>The mouse state for the current frame. Buttons: 0 left, 1 right, 2 middle.</summary>
public static class Mouse
{
    /// <summary>True once any mouse input has been received.</summary>
    public static bool IsPresent => State.HasMouse;
    /// <summary>The cursor position in screen pixels from the bottom left.</summary>
    public static Vector2 Position => State.MousePosition;
    /// <summary>The cursor movement since the previous frame, in pixels.</summary>
    public static Vector2 Delta => State.MouseDelta;
    /// <summary>The wheel movement since the previous frame; positive is right and up.</summary>
    public static Vector2 Wheel => State.Wheel;
    /// <summary>Whether a button is down.</summary>
    public static bool Held(int button) => State.Buttons.Held(button);
    /// <summary>Whether the button was pressed since the previous frame.</summary>
    public static bool Pressed(int button) => State.Buttons.Pressed(button);
    /// <summary>Whether the button was released since the previous frame.</summary>
    public static bool Released(int button) => State.Buttons.Released(button);

    private static InputState State => Module<InputState>.Current;
}
