using Engine.Application;

namespace Engine.Input;

/// <summary>The keyboard state for the current frame.</summary>
public static class Keyboard
{
    /// <summary>True once any keyboard input has been received.</summary>
    public static bool IsPresent => State.HasKeyboard;
    /// <summary>Whether this frame's keys go to a text field, so that the game should ignore them.</summary>
    public static bool IsTyping => State.IsTyping;
    /// <summary>Whether a key is down.</summary>
    public static bool Held(Key key) => key != Key.None && State.Keys.Held((int)key);
    /// <summary>Whether the key was pressed since the previous frame.</summary>
    public static bool Pressed(Key key) => key != Key.None && State.Keys.Pressed((int)key);
    /// <summary>Whether the key was released since the previous frame.</summary>
    public static bool Released(Key key) => key != Key.None && State.Keys.Released((int)key);
    /// <summary>Whether any key is down.</summary>
    public static bool AnyHeld => State.Keys.AnyHeld;
    /// <summary>Whether any key was pressed since the previous frame.</summary>
    public static bool AnyPressed => State.Keys.AnyPressed;

    private static InputState State => Module<InputState>.Current;
}
