using System.Runtime.InteropServices;
using Engine.Input;
using SDL;
using static SDL.SDL3;

namespace Engine.Hosting;

/// <summary>Translates SDL events into input, screen and focus state.</summary>
internal sealed unsafe class WindowEvents(World world, GraphicsWindow window)
{
    private static readonly Key[] keys = MakeKeys();

    // The system counts its touches up, but games keep small arrays of fingers.
    private readonly SDL_FingerID?[] fingers = new SDL_FingerID?[10];

    public bool IsClosed { get; private set; }
    public bool HasFocus { get; private set; } = true;

    /// <summary>True if the window's contents were invalidated and must be presented again.</summary>
    public bool IsExposed { get; private set; }

    /// <summary>Processes the pending events. With <paramref name="waits"/>, blocks briefly if there are none.</summary>
    public void Process(bool waits)
    {
        const int maxWaitMilliseconds = 100;
        SDL_Event e;
        IsExposed = false;
        if (waits && SDL_WaitEventTimeout(&e, maxWaitMilliseconds))
            Process(e);
        while (SDL_PollEvent(&e))
            Process(e);
    }

    private void Process(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                IsClosed = true;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED or SDL_EventType.SDL_EVENT_WINDOW_SAFE_AREA_CHANGED:
                Measure();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                IsExposed = true;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED:
                world.Screen.Display = window.Display;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED or SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                HasFocus = e.Type == SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED;
                world.SetFocus(HasFocus);
                break;
            case SDL_EventType.SDL_EVENT_LOW_MEMORY:
                world.AppState.RaiseLowMemory();
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP:
                if ((uint)e.key.scancode < (uint)keys.Length && keys[(int)e.key.scancode] is not Key.None and var key)
                    world.Input.SetKey(key, e.key.down, LetterOf(e.key.key, key));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                world.Input.Type(e.text.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                world.Input.Compose(e.edit.GetText() ?? "", e.edit.start);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                world.Input.MoveMouse(OnScreen(e.motion.x, e.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                world.Input.MoveMouse(OnScreen(e.button.x, e.button.y));
                world.Input.SetButton(Number(e.button.Button), e.button.down, e.button.clicks);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                world.Input.TurnWheel(new(e.wheel.x, e.wheel.y));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                HandleFinger(e.tfinger, TouchPhase.Began);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                HandleFinger(e.tfinger, TouchPhase.Moved);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                HandleFinger(e.tfinger, TouchPhase.Ended);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                HandleFinger(e.tfinger, TouchPhase.Canceled);
                break;
        }
    }

    /// <summary>Handles SIGINT and SIGTERM like closing the window. A second signal terminates the process immediately.</summary>
    public void Close(PosixSignalContext signal)
    {
        signal.Cancel = !IsClosed;
        IsClosed = true;
    }

    public void Measure()
    {
        Int2 pixels = window.Pixels;
        world.Screen.ResizeWindow(pixels.X, pixels.Y);
        world.Screen.WindowSafeArea = window.SafeArea;
    }

    /// <summary>Forwards a touch, except finger 0: SDL also reports that one as the mouse.</summary>
    private void HandleFinger(in SDL_TouchFingerEvent e, TouchPhase phase)
    {
        int finger = Array.IndexOf(fingers, e.fingerID);
        if (finger < 0 && phase == TouchPhase.Began)
            finger = Array.IndexOf(fingers, null);
        if (finger < 0)
            return;
        fingers[finger] = phase is TouchPhase.Ended or TouchPhase.Canceled ? null : e.fingerID;
        if (finger == 0)
            return;

        world.Input.SetTouch(new Touch
        {
            Finger = finger,
            Position = new(e.x * world.Screen.Width, (1 - e.y) * world.Screen.Height),
            Phase = phase,
            TapCount = 1,
            Pressure = e.pressure,
            Radius = Vector2.One,
        });
    }

    private Vector2 OnScreen(float x, float y)
    {
        Int2 size = window.Size;
        return new(x * world.Screen.Width / Math.Max(1, size.X), world.Screen.Height - y * world.Screen.Height / Math.Max(1, size.Y));
    }

    /// <summary>The key that text editing should see. Layouts without Latin letters, such as Russian, keep the key's position.</summary>
    private static Key LetterOf(SDL_Keycode code, Key position) => (uint)code switch
    {
        >= 'a' and <= 'z' => Key.A + ((int)code - 'a'),
        // Punctuation that a layout puts on a letter key must not trigger that letter's shortcut.
        < 128 when position is >= Key.A and <= Key.Z => Key.Period,
        _ => position,
    };

    private static int Number(SDLButton button) => button switch
    {
        SDLButton.SDL_BUTTON_LEFT => 0,
        SDLButton.SDL_BUTTON_RIGHT => 1,
        SDLButton.SDL_BUTTON_MIDDLE => 2,
        _ => (int)button - 1,
    };

    private static Key[] MakeKeys()
    {
        var made = new Key[(int)SDL_Scancode.SDL_SCANCODE_COUNT];
        Row(SDL_Scancode.SDL_SCANCODE_A, Key.A, 26);
        Row(SDL_Scancode.SDL_SCANCODE_1, Key.Digit1, 9);
        Row(SDL_Scancode.SDL_SCANCODE_0, Key.Digit0, 1);
        Row(SDL_Scancode.SDL_SCANCODE_KP_1, Key.Numpad1, 9);
        Row(SDL_Scancode.SDL_SCANCODE_KP_0, Key.Numpad0, 1);
        Row(SDL_Scancode.SDL_SCANCODE_F1, Key.F1, 12);
        foreach (var (code, key) in (ReadOnlySpan<(SDL_Scancode, Key)>)[
            (SDL_Scancode.SDL_SCANCODE_KP_PERIOD, Key.NumpadPeriod), (SDL_Scancode.SDL_SCANCODE_KP_DIVIDE, Key.NumpadDivide),
            (SDL_Scancode.SDL_SCANCODE_KP_MULTIPLY, Key.NumpadMultiply), (SDL_Scancode.SDL_SCANCODE_KP_MINUS, Key.NumpadMinus),
            (SDL_Scancode.SDL_SCANCODE_KP_PLUS, Key.NumpadPlus), (SDL_Scancode.SDL_SCANCODE_KP_ENTER, Key.NumpadEnter),
            (SDL_Scancode.SDL_SCANCODE_KP_EQUALS, Key.NumpadEquals), (SDL_Scancode.SDL_SCANCODE_RETURN, Key.Enter),
            (SDL_Scancode.SDL_SCANCODE_ESCAPE, Key.Escape), (SDL_Scancode.SDL_SCANCODE_BACKSPACE, Key.Backspace),
            (SDL_Scancode.SDL_SCANCODE_TAB, Key.Tab), (SDL_Scancode.SDL_SCANCODE_SPACE, Key.Space),
            (SDL_Scancode.SDL_SCANCODE_DELETE, Key.Delete), (SDL_Scancode.SDL_SCANCODE_INSERT, Key.Insert),
            (SDL_Scancode.SDL_SCANCODE_HOME, Key.Home), (SDL_Scancode.SDL_SCANCODE_END, Key.End),
            (SDL_Scancode.SDL_SCANCODE_PAGEUP, Key.PageUp), (SDL_Scancode.SDL_SCANCODE_PAGEDOWN, Key.PageDown),
            (SDL_Scancode.SDL_SCANCODE_UP, Key.UpArrow), (SDL_Scancode.SDL_SCANCODE_DOWN, Key.DownArrow),
            (SDL_Scancode.SDL_SCANCODE_LEFT, Key.LeftArrow), (SDL_Scancode.SDL_SCANCODE_RIGHT, Key.RightArrow),
            (SDL_Scancode.SDL_SCANCODE_GRAVE, Key.Backquote), (SDL_Scancode.SDL_SCANCODE_APOSTROPHE, Key.Quote),
            (SDL_Scancode.SDL_SCANCODE_COMMA, Key.Comma), (SDL_Scancode.SDL_SCANCODE_MINUS, Key.Minus),
            (SDL_Scancode.SDL_SCANCODE_PERIOD, Key.Period), (SDL_Scancode.SDL_SCANCODE_SLASH, Key.Slash),
            (SDL_Scancode.SDL_SCANCODE_SEMICOLON, Key.Semicolon), (SDL_Scancode.SDL_SCANCODE_EQUALS, Key.Equals),
            (SDL_Scancode.SDL_SCANCODE_LEFTBRACKET, Key.LeftBracket), (SDL_Scancode.SDL_SCANCODE_BACKSLASH, Key.Backslash),
            (SDL_Scancode.SDL_SCANCODE_RIGHTBRACKET, Key.RightBracket), (SDL_Scancode.SDL_SCANCODE_CAPSLOCK, Key.CapsLock),
            (SDL_Scancode.SDL_SCANCODE_NUMLOCKCLEAR, Key.NumLock), (SDL_Scancode.SDL_SCANCODE_SCROLLLOCK, Key.ScrollLock),
            (SDL_Scancode.SDL_SCANCODE_PRINTSCREEN, Key.PrintScreen), (SDL_Scancode.SDL_SCANCODE_PAUSE, Key.Pause),
            (SDL_Scancode.SDL_SCANCODE_LSHIFT, Key.LeftShift), (SDL_Scancode.SDL_SCANCODE_RSHIFT, Key.RightShift),
            (SDL_Scancode.SDL_SCANCODE_LCTRL, Key.LeftCtrl), (SDL_Scancode.SDL_SCANCODE_RCTRL, Key.RightCtrl),
            (SDL_Scancode.SDL_SCANCODE_LALT, Key.LeftAlt), (SDL_Scancode.SDL_SCANCODE_RALT, Key.RightAlt),
            (SDL_Scancode.SDL_SCANCODE_LGUI, Key.LeftMeta), (SDL_Scancode.SDL_SCANCODE_RGUI, Key.RightMeta)])
            made[(int)code] = key;
        return made;

        void Row(SDL_Scancode first, Key key, int count)
        {
            for (int i = 0; i < count; i++)
                made[(int)first + i] = key + i;
        }
    }
}
