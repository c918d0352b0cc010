using Engine.Ui;

namespace Tovin.Extension;

/// <summary>Tests on events of the immediate-mode UI; the current event is used when none is given.</summary>
public static class EventExtension
{
    public static bool IsDoubleClicking(this Rect rect, DebugEvent? uiEvent = null) => MouseDownIn(rect, uiEvent) is { Button: 0, ClickCount: 2 };

    public static bool IsRightClick(this Rect rect, DebugEvent? uiEvent = null) => MouseDownIn(rect, uiEvent) is { Button: 1 };

    private static DebugEvent? MouseDownIn(Rect rect, DebugEvent? uiEvent) =>
        (uiEvent ?? DebugUi.Event) is { Kind: DebugEventKind.MouseDown } down && rect.Contains(down.Position) ? down : null;
}
