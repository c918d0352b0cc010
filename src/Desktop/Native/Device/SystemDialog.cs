using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Scene;
using SDL;

namespace Desktop.Native;

/// <summary>The system's message box. The game goes on behind it.</summary>
internal static class SystemDialog
{
    /// <summary>Shows a box and gives the number of the pressed button, -1 when it could not be shown. Tests press by themselves.</summary>
    public static Func<string, string, string[], int> Show { get; set; } = ShowBox;

    /// <summary>Asks, and sends an engine message to the function of the pressed button: "object.method", or nothing.</summary>
    public static void Ask(string title, string message, params (string Text, string Function)[] buttons)
    {
        var thread = new Thread(() =>
        {
            int pressed = Show(title, message, Array.ConvertAll(buttons, button => button.Text));
            if (pressed < 0 || pressed >= buttons.Length)
                return;
            string function = buttons[pressed].Function ?? "";
            int dot = function.LastIndexOf('.');
            if (dot > 0)
                Messages.Send(function[..dot], function[(dot + 1)..], "");
            else if (function.Length > 0)
                Log.Warning($"The button's function \"{function}\" names no object: write \"object.method\".");
        })
        { IsBackground = true, Name = "Dialog" };
        thread.Start();
    }

    private static unsafe int ShowBox(string title, string message, string[] buttons)
    {
        var texts = new List<nint>();
        try
        {
            var shown = new SDL_MessageBoxButtonData[buttons.Length];
            for (int i = 0; i < buttons.Length; i++)
                shown[i] = new SDL_MessageBoxButtonData { buttonID = i, text = Utf8(buttons[i]) };
            fixed (SDL_MessageBoxButtonData* first = shown)
            {
                var box = new SDL_MessageBoxData { title = Utf8(title), message = Utf8(message), numbuttons = shown.Length, buttons = first };
                int pressed = -1;
                if (!SDL3.SDL_ShowMessageBox(&box, &pressed))
                    Log.Warning($"No message box: {SDL3.SDL_GetError()}. It says \"{title}: {message}\".");
                return pressed;
            }
        }
        finally
        {
            texts.ForEach(Marshal.FreeCoTaskMem);
        }

        byte* Utf8(string? text)
        {
            texts.Add(Marshal.StringToCoTaskMemUTF8(text ?? ""));
            return (byte*)texts[^1];
        }
    }
}
