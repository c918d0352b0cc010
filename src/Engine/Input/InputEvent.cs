namespace Engine.Input;

/// <summary>An event from an input device. Which values are set depends on the kind.</summary>
internal readonly record struct InputEvent(InputEventKind Kind)
{
    public Key Key { get; init; }

    /// <summary>The Latin letter that the layout assigns to the key, or None.</summary>
    public Key Letter { get; init; }

    /// <summary>The mouse button, or the caret's index within a composition.</summary>
    public int Number { get; init; }

    public bool IsDown { get; init; }

    /// <summary>The mouse position, or how far the wheel was turned.</summary>
    public Vector2 Position { get; init; }

    public string Text { get; init; } = "";

    public Touch Touch { get; init; }

    /// <summary>Whether this event has no effect if <paramref name="next"/> follows it directly.</summary>
    public bool IsReplacedBy(in InputEvent next) => Kind == next.Kind
        && (Kind == InputEventKind.MouseMoved || Kind == InputEventKind.Touch && Touch.Finger == next.Touch.Finger
            && Touch.Phase == TouchPhase.Moved && next.Touch.Phase == TouchPhase.Moved);
}

internal enum InputEventKind
{
    Key,
    Text,
    Composition,
    MouseMoved,
    Button,
    Wheel,
    Touch,
    AllReleased,
}
