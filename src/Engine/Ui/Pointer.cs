using Engine.Application;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>What lies under the pointer, and calls to it.</summary>
public static class Pointer
{
    /// <summary>All objects hit at an event's position, topmost first.</summary>
    public static void CastAll(PointerEvent at, List<SceneObject> hits)
    {
        ArgumentNullException.ThrowIfNull(at);
        ArgumentNullException.ThrowIfNull(hits);
        hits.Clear();
        Module<UiState>.Current.Hits.Find(at.Position, hits);
    }

    /// <summary>Calls the handlers of one object; false when it has none.</summary>
    public static bool Run<T>(SceneObject target, PointerEvent e, Action<T, PointerEvent> call) where T : class
    {
        ArgumentNullException.ThrowIfNull(target);
        ArgumentNullException.ThrowIfNull(call);
        target.ThrowIfDestroyed();
        return PointerInput.Run(target, e, call);
    }
}
