using Engine.Application;

namespace Engine.Input;

/// <summary>What was copied last, in this program or another.</summary>
public static class Clipboard
{
    /// <summary>The copied text; empty without one.</summary>
    public static string Text
    {
        get => Module<InputState>.Current.Clipboard;
        set => Module<InputState>.Current.Clipboard = value ?? "";
    }
}
