using Engine.Application;
using Engine.Input;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Hit testing and event dispatch, for components that forward pointer events.</summary>
public static class Pointer
{
    /// <summary>Whether the mouse is over a graphic that takes the pointer, so that a click isn't meant for the scene.</summary>
    public static bool IsOverUi => Module<UiState>.Current.HitTester.Find(Mouse.Position) is not null;

    /// <summary>Replaces the list's contents with all objects hit at the event's position, topmost first.</summary>
    public static void CastAll(PointerEvent at, List<SceneObject> hits)
    {
        ArgumentNullException.ThrowIfNull(at);
        ArgumentNullException.ThrowIfNull(hits);
        hits.Clear();
        Module<UiState>.Current.HitTester.Find(at.Position, hits);
    }

    /// <summary>Invokes the object's active handlers of type T and logs their exceptions; returns false if it has none.</summary>
    public static bool Run<T>(SceneObject target, PointerEvent e, Action<T, PointerEvent> call) where T : class
    {
        ArgumentNullException.ThrowIfNull(target);
        ArgumentNullException.ThrowIfNull(call);
        target.ThrowIfDestroyed();
        return PointerInput.Run(target, e, call);
    }
}
