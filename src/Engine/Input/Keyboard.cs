using Engine.Application;

namespace Engine.Input;

/// <summary>The keys, as they are in this frame.</summary>
public static class Keyboard
{
    /// <summary>Whether there is one.</summary>
    public static bool IsPresent => State.HasKeyboard;
    /// <summary>Whether a key is down.</summary>
    public static bool Held(Key key) => key != Key.None && State.Keys.Held((int)key);
    /// <summary>Whether a key has gone down since the last frame.</summary>
    public static bool Pressed(Key key) => key != Key.None && State.Keys.Pressed((int)key);
    /// <summary>Whether a key has gone up since the last frame.</summary>
    public static bool Released(Key key) => key != Key.None && State.Keys.Released((int)key);
    /// <summary>Whether any key is down.</summary>
    public static bool AnyHeld => State.Keys.AnyHeld;
    /// <summary>Whether any key has gone down since the last frame.</summary>
    public static bool AnyPressed => State.Keys.AnyPressed;

    private static InputState State => Module<InputState>.Current;
}
