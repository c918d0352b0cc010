using Engine.Application;
using Engine.Input;

/// <summary>Input by polling, for code that knows key codes, axes and touches by index. Its mouse is the first finger.</summary>
public static class Input
{
    static Input() => App.Ended += static () => simulateMouseWithTouches = false;

    /// <summary>Kept for callers that set it; changes nothing.</summary>
    public static bool simulateMouseWithTouches { get; set; }

    public static bool anyKey => Keyboard.AnyHeld || Mouse.Held(0);

    public static bool anyKeyDown => Keyboard.AnyPressed || Mouse.Pressed(0);

    /// <summary>The first finger's place, without one the mouse's.</summary>
    public static Vector3 mousePosition => new(Touches.Active.Count > 0 ? Touches.Active[0].Position : Mouse.Position, 0);

    public static int touchCount => Touches.Active.Count;

    public static Touch[] touches
    {
        get
        {
            if (touchCount == 0)
                return [];
            var converted = new Touch[touchCount];
            for (int i = 0; i < converted.Length; i++)
                converted[i] = GetTouch(i);
            return converted;
        }
    }

    /// <summary>"Horizontal" and "Vertical" from the arrows or W, A, S and D; "Mouse X" and "Mouse Y".</summary>
    public static float GetAxis(string axisName) => axisName switch
    {
        "Horizontal" => Side(Key.D, Key.RightArrow) - Side(Key.A, Key.LeftArrow),
        "Vertical" => Side(Key.W, Key.UpArrow) - Side(Key.S, Key.DownArrow),
        "Mouse X" => Mouse.Delta.X,
        "Mouse Y" => Mouse.Delta.Y,
        _ => 0,
    };

    /// <summary>Whether a finger is on the screen, whatever the button.</summary>
    public static bool GetMouseButton(int button) => touchCount > 0;

    public static bool GetMouseButtonDown(int button) => FirstTouchIs(Engine.Input.TouchPhase.Began);

    public static bool GetMouseButtonUp(int button) => FirstTouchIs(Engine.Input.TouchPhase.Ended);

    public static bool GetKey(KeyCode key) => IsMouse(key) ? GetMouseButton(key - KeyCode.Mouse0) : Keyboard.Held(key.ConvertKey());

    public static bool GetKeyDown(KeyCode key) => IsMouse(key) ? GetMouseButtonDown(key - KeyCode.Mouse0) : Keyboard.Pressed(key.ConvertKey());

    public static bool GetKeyUp(KeyCode key) => IsMouse(key) ? GetMouseButtonUp(key - KeyCode.Mouse0) : Keyboard.Released(key.ConvertKey());

    /// <summary>An empty record when there are not so many fingers.</summary>
    public static Touch GetTouch(int index) => index < touchCount ? Touches.Active[index].ConvertTouch() : default;

    public static string[] GetJoystickNames() => [];

    private static int Side(Key letter, Key arrow) => Keyboard.Held(letter) || Keyboard.Held(arrow) ? 1 : 0;

    private static bool FirstTouchIs(Engine.Input.TouchPhase phase) => touchCount > 0 && Touches.Active[0].Phase == phase;

    private static bool IsMouse(KeyCode key) => key is >= KeyCode.Mouse0 and <= KeyCode.Mouse6;
}
