using Engine.Application;
using Engine.Input;

/// <summary>Polled input by key code, axis name and touch index. The mouse buttons report the first touch; a click counts as one.</summary>
public static class Input
{
    static Input() => App.Ended += static () => simulateMouseWithTouches = false;

    /// <summary>Has no effect; exists for callers that set it.</summary>
    public static bool simulateMouseWithTouches { get; set; }

    public static bool anyKey => Keyboard.AnyHeld || Mouse.Held(0);

    public static bool anyKeyDown => Keyboard.AnyPressed || Mouse.Pressed(0);

    /// <summary>The position of the first touch, or of the mouse when there is no touch.</summary>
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

    /// <summary>Supports "Horizontal" and "Vertical" (arrows or WASD), "Mouse X" and "Mouse Y". Any other axis is 0.</summary>
    public static float GetAxis(string axisName) => axisName switch
    {
        "Horizontal" => Side(Key.D, Key.RightArrow) - Side(Key.A, Key.LeftArrow),
        "Vertical" => Side(Key.W, Key.UpArrow) - Side(Key.S, Key.DownArrow),
        "Mouse X" => Mouse.Delta.X,
        "Mouse Y" => Mouse.Delta.Y,
        _ => 0,
    };

    /// <summary>True while any touch is active; <paramref name="button"/> is ignored.</summary>
    public static bool GetMouseButton(int button) => touchCount > 0;

    public static bool GetMouseButtonDown(int button) => FirstTouchIs(Engine.Input.TouchPhase.Began);

    public static bool GetMouseButtonUp(int button) => FirstTouchIs(Engine.Input.TouchPhase.Ended);

    public static bool GetKey(KeyCode key) => IsMouse(key) ? GetMouseButton(key - KeyCode.Mouse0) : Keyboard.Held(key.ConvertKey());

    public static bool GetKeyDown(KeyCode key) => IsMouse(key) ? GetMouseButtonDown(key - KeyCode.Mouse0) : Keyboard.Pressed(key.ConvertKey());

    public static bool GetKeyUp(KeyCode key) => IsMouse(key) ? GetMouseButtonUp(key - KeyCode.Mouse0) : Keyboard.Released(key.ConvertKey());

    /// <summary>Returns a default touch when the index is <see cref="touchCount"/> or more.</summary>
    public static Touch GetTouch(int index) => index < touchCount ? Touches.Active[index].ConvertTouch() : default;

    public static string[] GetJoystickNames() => [];

    private static int Side(Key letter, Key arrow) => Keyboard.Held(letter) || Keyboard.Held(arrow) ? 1 : 0;

    private static bool FirstTouchIs(Engine.Input.TouchPhase phase) => touchCount > 0 && Touches.Active[0].Phase == phase;

    private static bool IsMouse(KeyCode key) => key is >= KeyCode.Mouse0 and <= KeyCode.Mouse6;
}
