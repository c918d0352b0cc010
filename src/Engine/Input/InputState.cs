namespace Engine.Input;

/// <summary>The state of all input devices. The host feeds in events, and <see cref="Advance"/> publishes them for the next frame.</summary>
internal sealed class InputState
{
    // Ten fingers, or taps that wait: each takes two frames, and an automatic clicker is faster.
    private const int MouseFinger = 0, MaxFingers = 10;

    private readonly List<Finger> fingers = [];
    private readonly List<Touch> touches = [];
    private List<Stroke> pendingStrokes = [], strokes = [];
    private string localClipboard = "";
    private Vector2 mouse, clicked, pendingWheel;
    private int tapCount = 1;
    private bool isInterrupted;

    public ButtonStates Keys { get; } = new((int)Key.RightMeta + 1);
    public ButtonStates Buttons { get; } = new(5);
    public bool HasKeyboard { get; set; }
    public bool HasMouse { get; set; }
    public Vector2 MousePosition { get; private set; }
    public Vector2 MouseDelta { get; private set; }
    public Vector2 Wheel { get; private set; }
    public IReadOnlyList<Touch> Touches => touches;

    /// <summary>True in the frame in which a loss of focus releases all buttons. Such a release is not a click.</summary>
    public bool IsInterrupted { get; private set; }

    /// <summary>The uncommitted text of the IME composition in progress.</summary>
    public string Composition { get; private set; } = "";

    /// <summary>The caret's index within <see cref="Composition"/>.</summary>
    public int CompositionCaret { get; private set; }

    /// <summary>This frame's key presses and typed text in order, including key repeats. Used for text editing.</summary>
    public IReadOnlyList<Stroke> Strokes => strokes;

    /// <summary>The screen area of the focused text field, next to which the IME opens; null if no field is focused.</summary>
    public Rect? TypingArea { get; set; }

    /// <summary>Whether a text field had the focus when this frame's keys were pressed.</summary>
    public bool IsTyping { get; private set; }

    /// <summary>Accessors for the system clipboard; null to use an in-process one.</summary>
    public (Func<string> Read, Action<string> Write)? SystemClipboard { get; set; }

    public string Clipboard
    {
        get => SystemClipboard is { } system ? system.Read() : localClipboard;
        set
        {
            localClipboard = value;
            SystemClipboard?.Write(value);
        }
    }

    /// <param name="letter">The Latin letter that the layout assigns to the key. Shortcuts use it; game controls use the key's position.</param>
    public void SetKey(Key key, bool isDown, Key letter = Key.None)
    {
        if (key == Key.None)
            return;
        HasKeyboard = true;
        Keys.Set((int)key, isDown);
        if (!isDown)
            return;
        // Some systems report AltGr as Ctrl+Alt, which types a character and is not a shortcut.
        bool isCommand = IsDown(Key.LeftCtrl, Key.RightCtrl) && !IsDown(Key.LeftAlt, Key.RightAlt) || IsDown(Key.LeftMeta, Key.RightMeta);
        pendingStrokes.Add(new(letter != Key.None ? letter : key, "")
        {
            IsCommand = isCommand,
            IsShifted = IsDown(Key.LeftShift, Key.RightShift),
            IsComposing = Composition.Length > 0,
        });
    }

    public void Type(string text)
    {
        HasKeyboard = true;
        pendingStrokes.Add(new(Key.None, text));
    }

    public void Compose(string text, int caret) => (Composition, CompositionCaret) = (text, caret < 0 ? text.Length : caret);

    public void MoveMouse(Vector2 position)
    {
        HasMouse = true;
        mouse = position;
        // The frame's one position must be that of its clicks.
        if (!Buttons.HasNews)
            clicked = position;
        if (FindActiveFinger(MouseFinger) != null)
            SetTouch(MouseTouch(TouchPhase.Moved));
    }

    public void SetButton(int button, bool isDown, int clicks = 1)
    {
        HasMouse = true;
        Buttons.Set(button, isDown);
        if (button != 0)
            return;
        tapCount = clicks;
        SetTouch(MouseTouch(isDown ? TouchPhase.Began : TouchPhase.Ended));
    }

    public void TurnWheel(Vector2 turned) => pendingWheel += turned;

    public void SetTouch(Touch touch)
    {
        Finger? finger = FindActiveFinger(touch.Finger);
        if (finger == null)
        {
            if (touch.Phase is TouchPhase.Began or TouchPhase.Moved or TouchPhase.Stationary && fingers.Count < MaxFingers)
                fingers.Add(new Finger { Touch = touch, ReportedPosition = touch.Position, Waits = TypingArea != null && pendingStrokes.Count > 0 });
            return;
        }

        finger.Touch = touch;
        if (touch.Phase is TouchPhase.Ended or TouchPhase.Canceled)
            finger.End = touch.Phase;
    }

    /// <summary>Releases all keys, buttons and touches on focus loss, since their release events won't arrive.</summary>
    public void ReleaseAll()
    {
        isInterrupted = true;
        Keys.ReleaseAll();
        Buttons.ReleaseAll();
        foreach (Finger finger in fingers)
        {
            if (finger.End == TouchPhase.None)
                finger.End = TouchPhase.Canceled;
        }
    }

    public void Advance()
    {
        IsTyping = TypingArea != null;
        Keys.Advance();
        Buttons.Advance();
        (pendingStrokes, strokes) = (strokes, pendingStrokes);
        pendingStrokes.Clear();
        (IsInterrupted, isInterrupted) = (isInterrupted, false);
        MouseDelta = clicked - MousePosition;
        MousePosition = clicked;
        clicked = mouse;
        Wheel = pendingWheel;
        pendingWheel = default;

        touches.Clear();
        fingers.RemoveAll(static finger => finger.IsOver);
        foreach (Finger finger in fingers)
        {
            // The next tap of a finger waits for the end of the last one.
            if (!finger.Waits && !IsShown(finger.Touch.Finger))
                touches.Add(finger.Report());
            finger.Waits = false;
        }
    }

    private bool IsShown(int finger)
    {
        foreach (Touch touch in touches)
        {
            if (touch.Finger == finger)
                return true;
        }

        return false;
    }

    private Finger? FindActiveFinger(int number)
    {
        foreach (Finger finger in fingers)
        {
            if (finger.Touch.Finger == number && finger.End == TouchPhase.None)
                return finger;
        }

        return null;
    }

    private bool IsDown(Key left, Key right) => Keys.IsDown((int)left) || Keys.IsDown((int)right);

    private Touch MouseTouch(TouchPhase phase) =>
        new() { Finger = MouseFinger, Position = mouse, Phase = phase, TapCount = tapCount, Pressure = 1, Radius = Vector2.One };

    private sealed class Finger
    {
        private bool wasReported;

        public Touch Touch;
        public Vector2 ReportedPosition;
        public TouchPhase End;

        /// <summary>It began after keystrokes of the same frame, which belong to the control that had the focus before.</summary>
        public bool Waits;

        public bool IsOver { get; private set; }

        /// <summary>Returns this frame's touch. A tap shorter than a frame is reported as Began in one frame and Ended in the next.</summary>
        public Touch Report()
        {
            if (!wasReported)
            {
                // Where it began, even if it has moved since.
                wasReported = true;
                return Touch with { Phase = TouchPhase.Began, Position = ReportedPosition, Delta = default };
            }

            Vector2 delta = Touch.Position - ReportedPosition;
            ReportedPosition = Touch.Position;
            IsOver = End != TouchPhase.None;
            return Touch with { Phase = IsOver ? End : delta != default ? TouchPhase.Moved : TouchPhase.Stationary, Delta = delta };
        }
    }
}

/// <summary>A text editing event: either a key press or typed text.</summary>
/// <param name="Key">The pressed key; None for typed text.</param>
/// <param name="Text">The typed text; empty for a key press.</param>
internal readonly record struct Stroke(Key Key, string Text)
{
    /// <summary>Whether Control or the command key was held.</summary>
    public bool IsCommand { get; init; }

    /// <summary>Whether Shift was held.</summary>
    public bool IsShifted { get; init; }

    /// <summary>Whether an IME composition was in progress, to which the editing keys belong.</summary>
    public bool IsComposing { get; init; }
}
