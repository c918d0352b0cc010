namespace Engine.Input;

/// <summary>All input devices. The host tells what happens, the frame shows it.</summary>
internal sealed class InputState
{
    private const int MouseFinger = 0;

    private readonly List<Finger> fingers = [];
    private readonly List<Touch> touches = [];
    private List<Stroke> striking = [], strokes = [];
    private string ownClipboard = "";
    private Vector2 mouse, wheelTurned;

    public Switches Keys { get; } = new((int)Key.RightMeta + 1);
    public Switches Buttons { get; } = new(5);
    public bool HasKeyboard { get; set; }
    public bool HasMouse { get; set; }
    public Vector2 MousePosition { get; private set; }
    public Vector2 MouseDelta { get; private set; }
    public Vector2 Wheel { get; private set; }
    public IReadOnlyList<Touch> Touches => touches;

    /// <summary>What an input method has put together so far, before the player settles on it.</summary>
    public string Composition { get; private set; } = "";

    /// <summary>Where its cursor stands in that.</summary>
    public int CompositionCaret { get; private set; }

    /// <summary>Keys and letters since the last frame as text editing wants them: in order, a held key again and again.</summary>
    public IReadOnlyList<Stroke> Strokes => strokes;

    /// <summary>The place on the screen where letters are typed; null while nobody types. Input methods open beside it.</summary>
    public Rect? TypingArea { get; set; }

    /// <summary>The system's clipboard; null: one of our own.</summary>
    public (Func<string> Read, Action<string> Write)? SystemClipboard { get; set; }

    public string Clipboard
    {
        get => SystemClipboard is { } system ? system.Read() : ownClipboard;
        set
        {
            ownClipboard = value;
            SystemClipboard?.Write(value);
        }
    }

    /// <param name="letter">The Latin letter that the keyboard layout puts on the key. Shortcuts go by it, game controls by the key's position.</param>
    public void SetKey(Key key, bool isDown, Key letter = Key.None)
    {
        if (key == Key.None)
            return;
        HasKeyboard = true;
        Keys.Set((int)key, isDown);
        if (!isDown)
            return;
        // Where AltGr types letters, some systems report it as Control and Alt.
        bool isCommand = IsDown(Key.LeftCtrl, Key.RightCtrl) && !IsDown(Key.LeftAlt, Key.RightAlt) || IsDown(Key.LeftMeta, Key.RightMeta);
        striking.Add(new(letter != Key.None ? letter : key, "", isCommand, IsDown(Key.LeftShift, Key.RightShift)));
    }

    public void Type(string text)
    {
        HasKeyboard = true;
        striking.Add(new(Key.None, text, false, false));
    }

    public void Compose(string text, int caret) => (Composition, CompositionCaret) = (text, caret < 0 ? text.Length : caret);

    public void MoveMouse(Vector2 position)
    {
        HasMouse = true;
        mouse = position;
        if (Touching(MouseFinger) != null)
            SetTouch(MouseTouch(TouchPhase.Moved));
    }

    public void SetButton(int button, bool isDown, int clicks = 1)
    {
        HasMouse = true;
        Buttons.Set(button, isDown);
        if (button == 0)
            SetTouch(MouseTouch(isDown ? TouchPhase.Began : TouchPhase.Ended) with { TapCount = clicks });
    }

    public void TurnWheel(Vector2 turned) => wheelTurned += turned;

    public void SetTouch(Touch touch)
    {
        Finger? finger = Touching(touch.Finger);
        if (finger == null)
        {
            if (touch.Phase is TouchPhase.Began or TouchPhase.Moved or TouchPhase.Stationary)
                fingers.Add(new Finger { Touch = touch, ShownAt = touch.Position });
            return;
        }

        finger.HasMoved |= touch.Position != finger.Touch.Position;
        finger.Touch = touch;
        if (touch.Phase is TouchPhase.Ended or TouchPhase.Canceled)
            finger.End = touch.Phase;
    }

    /// <summary>The window has lost the focus: nothing tells of keys and buttons that go up now.</summary>
    public void ReleaseAll()
    {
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
        Keys.Advance();
        Buttons.Advance();
        (striking, strokes) = (strokes, striking);
        striking.Clear();
        MouseDelta = mouse - MousePosition;
        MousePosition = mouse;
        Wheel = wheelTurned;
        wheelTurned = default;

        touches.Clear();
        for (int i = 0; i < fingers.Count; i++)
        {
            if (fingers[i].IsOver)
                fingers.RemoveAt(i--);
            else
                touches.Add(fingers[i].Show());
        }
    }

    private Finger? Touching(int number)
    {
        foreach (Finger finger in fingers)
        {
            if (finger.Touch.Finger == number && finger.End == TouchPhase.None)
                return finger;
        }

        return null;
    }

    private bool IsDown(Key left, Key right) => Keys.IsDown((int)left) || Keys.IsDown((int)right);

    private Touch MouseTouch(TouchPhase phase) => new() { Finger = MouseFinger, Position = mouse, Phase = phase, TapCount = 1, Pressure = 1, Radius = Vector2.One };

    private sealed class Finger
    {
        private bool wasShown;

        public Touch Touch;
        public Vector2 ShownAt;
        public bool HasMoved;
        public TouchPhase End;

        public bool IsOver { get; private set; }

        /// <summary>A short tap shows its beginning in one frame and its end in the next.</summary>
        public Touch Show()
        {
            TouchPhase phase = !wasShown ? TouchPhase.Began : End != TouchPhase.None ? End : HasMoved ? TouchPhase.Moved : TouchPhase.Stationary;
            IsOver = wasShown && End != TouchPhase.None;
            Touch shown = Touch with { Phase = phase, Delta = Touch.Position - ShownAt };
            ShownAt = Touch.Position;
            wasShown = true;
            HasMoved = false;
            return shown;
        }
    }
}

/// <summary>A key that went down, or letters that were typed.</summary>
/// <param name="Key">The key; none for letters.</param>
/// <param name="Text">The letters; empty for a key.</param>
/// <param name="IsCommand">Whether Control or the command key was held.</param>
/// <param name="IsShifted">Whether Shift was held.</param>
internal readonly record struct Stroke(Key Key, string Text, bool IsCommand, bool IsShifted);
