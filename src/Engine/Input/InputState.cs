namespace Engine.Input;

/// <summary>The input state of the current frame. Events from the host are queued until <see cref="Advance"/> applies them.</summary>
/// <remarks>
/// Within a frame, the mouse has one position, each button and finger changes at most once, and no touch begins after a keystroke. An event that would
/// break this stays queued for the next frame, together with all later ones. So a slow frame neither drops a click nor moves it.
/// </remarks>
internal sealed class InputState
{
    private const int MouseFinger = 0;

    private readonly List<InputEvent> queue = [];
    private readonly List<Touch> touches = [];
    private readonly List<Stroke> strokes = [];
    private string localClipboard = "";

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
        Add(new(InputEventKind.Key) { Key = key, Letter = letter, IsDown = isDown });
    }

    public void Type(string text)
    {
        HasKeyboard = true;
        Add(new(InputEventKind.Text) { Text = text });
    }

    public void Compose(string text, int caret) => Add(new(InputEventKind.Composition) { Text = text, Number = caret < 0 ? text.Length : caret });

    public void MoveMouse(Vector2 position)
    {
        HasMouse = true;
        Add(new(InputEventKind.MouseMoved) { Position = position });
    }

    public void SetButton(int button, bool isDown, int clicks = 1)
    {
        HasMouse = true;
        Add(new(InputEventKind.Button) { Number = button, IsDown = isDown, Touch = new() { TapCount = clicks } });
    }

    public void TurnWheel(Vector2 turned) => Add(new(InputEventKind.Wheel) { Position = turned });

    public void SetTouch(Touch touch) => Add(new(InputEventKind.Touch) { Touch = touch });

    /// <summary>Releases all keys, buttons and touches on focus loss, since their release events won't arrive.</summary>
    public void ReleaseAll() => Add(new(InputEventKind.AllReleased));

    /// <summary>Begins a frame and applies the queued events, as far as they fit into one frame.</summary>
    public void Advance()
    {
        Keys.BeginFrame();
        Buttons.BeginFrame();
        strokes.Clear();
        MouseDelta = Wheel = default;
        IsInterrupted = false;
        touches.RemoveAll(static touch => HasEnded(touch));
        for (int i = 0; i < touches.Count; i++)
            touches[i] = touches[i] with { Phase = TouchPhase.Stationary, Delta = default };

        int applied = 0;
        while (applied < queue.Count && TryApply(queue[applied], isFirst: applied == 0))
            applied++;
        queue.RemoveRange(0, applied);
    }

    /// <summary>
    /// Whether this frame has keystrokes for the focused control. The UI handles touches first, and a new touch can move the focus.
    /// Outside of text fields a repeating key doesn't count: holding one down must not delay clicks.
    /// </summary>
    private bool HasTyped => Keys.AnyPressed || TypingArea != null && strokes.Count > 0;

    private static bool HasEnded(in Touch touch) => touch.Phase is TouchPhase.Ended or TouchPhase.Canceled;

    private void Add(in InputEvent next)
    {
        // While the game is paused, no frame empties the queue.
        if (queue.Count > 0 && queue[^1].IsReplacedBy(next))
            queue[^1] = next;
        else
            queue.Add(next);
    }

    /// <summary>Returns false if the event must wait for the next frame.</summary>
    private bool TryApply(in InputEvent e, bool isFirst)
    {
        switch (e.Kind)
        {
            case InputEventKind.Key:
                return TrySetKey(e);
            case InputEventKind.Text:
                strokes.Add(new(Key.None, e.Text));
                return true;
            case InputEventKind.Composition:
                (Composition, CompositionCaret) = (e.Text, e.Number);
                return true;
            case InputEventKind.MouseMoved:
                return TryMoveMouse(e.Position);
            case InputEventKind.Button:
                return TrySetButton(e);
            case InputEventKind.Wheel:
                Wheel += e.Position;
                return true;
            case InputEventKind.Touch:
                return TrySetTouch(e.Touch);
            default:
                if (isFirst)
                    Interrupt();
                return isFirst;
        }
    }

    private bool TrySetKey(in InputEvent e)
    {
        int key = (int)e.Key;
        // A key can be tapped within a frame, because game code asks for the press.
        if (Keys.Held(key) != e.IsDown && (e.IsDown ? Keys.Pressed(key) : Keys.Released(key)))
            return false;
        Keys.Set(key, e.IsDown);
        if (!e.IsDown)
            return true;
        // Some systems report AltGr as Ctrl+Alt, which types a character and is not a shortcut.
        bool isCommand = IsHeld(Key.LeftCtrl, Key.RightCtrl) && !IsHeld(Key.LeftAlt, Key.RightAlt) || IsHeld(Key.LeftMeta, Key.RightMeta);
        strokes.Add(new(e.Letter != Key.None ? e.Letter : e.Key, "")
        {
            IsCommand = isCommand,
            IsShifted = IsHeld(Key.LeftShift, Key.RightShift),
            IsComposing = Composition.Length > 0,
        });
        return true;
    }

    private bool IsHeld(Key left, Key right) => Keys.Held((int)left) || Keys.Held((int)right);

    private bool TryMoveMouse(Vector2 position)
    {
        if (position == MousePosition)
            return true;
        // The frame's one position must be that of its clicks.
        if (Buttons.AnyChanged)
            return false;
        if (Buttons.Held(0) && !TrySetTouch(MouseTouch(position, TouchPhase.Moved)))
            return false;
        MouseDelta += position - MousePosition;
        MousePosition = position;
        return true;
    }

    private bool TrySetButton(in InputEvent e)
    {
        if (Buttons.Held(e.Number) == e.IsDown)
            return true;
        if (Buttons.Pressed(e.Number) || Buttons.Released(e.Number))
            return false;
        TouchPhase phase = e.IsDown ? TouchPhase.Began : TouchPhase.Ended;
        if (e.Number == 0 && !TrySetTouch(MouseTouch(MousePosition, phase) with { TapCount = e.Touch.TapCount }))
            return false;
        Buttons.Set(e.Number, e.IsDown);
        return true;
    }

    private bool TrySetTouch(in Touch touch)
    {
        int index = IndexOf(touch.Finger);
        bool isEnd = HasEnded(touch);
        if (index < 0)
        {
            if (isEnd || touch.Phase == TouchPhase.None)
                return true;
            if (HasTyped)
                return false;
            touches.Add(touch with { Phase = TouchPhase.Began, Delta = default });
            return true;
        }

        Touch shown = touches[index];
        if (HasEnded(shown))
            return isEnd;
        bool hasMoved = touch.Position != shown.Position;
        if (shown.Phase == TouchPhase.Began && (isEnd || hasMoved))
            return false;
        touches[index] = touch with
        {
            Phase = isEnd ? touch.Phase : hasMoved ? TouchPhase.Moved : shown.Phase,
            Delta = shown.Delta + touch.Position - shown.Position,
        };
        return true;
    }

    private void Interrupt()
    {
        IsInterrupted = true;
        Keys.ReleaseAll();
        Buttons.ReleaseAll();
        for (int i = 0; i < touches.Count; i++)
            touches[i] = touches[i] with { Phase = TouchPhase.Canceled };
    }

    private int IndexOf(int finger)
    {
        for (int i = 0; i < touches.Count; i++)
        {
            if (touches[i].Finger == finger)
                return i;
        }

        return -1;
    }

    private static Touch MouseTouch(Vector2 position, TouchPhase phase) =>
        new() { Finger = MouseFinger, Position = position, Phase = phase, TapCount = 1, Pressure = 1, Radius = Vector2.One };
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
