using Engine.Application;

namespace Engine.Input;

/// <summary>The system clipboard. A headless host uses a private one instead.</summary>
public static class Clipboard
{
    /// <summary>The clipboard's text; empty if it holds none.</summary>
    public static string Text
    {
        get => Module<InputState>.Current.Clipboard;
        set => Module<InputState>.Current.Clipboard = value ?? "";
    }
}
