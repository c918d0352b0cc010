using Engine.Rendering;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Hit testing: finds the graphics under a screen position, topmost first.</summary>
internal sealed class HitTester(UiState ui)
{
    private readonly List<Canvas> canvases = [];

    /// <summary>
    /// Returns the topmost graphic or null. Given a list, adds every hit object to it instead and returns null.
    /// With <paramref name="inFrontOf"/>, only graphics drawn over that object and all its descendants count.
    /// </summary>
    public UiGraphic? Find(Vector2 screen, List<SceneObject>? all = null, Transform? inFrontOf = null)
    {
        SortCanvases();
        foreach (Canvas canvas in canvases)
        {
            Canvas root = canvas.Outermost;
            if (!root.Rectangle.ScreenToLocal(screen, root.Camera, out Vector2 point))
                continue;
            LayerSet shown = root.Camera is { } camera ? camera.Shows : LayerSet.All;
            for (int i = canvas.Painter.Meshes.Count - 1; i >= 0; i--)
            {
                UiMesh mesh = canvas.Painter.Meshes[i];
                if (inFrontOf is not null && mesh.Transform.IsWithin(inFrontOf))
                    return null;
                if (mesh.Graphic.OrNull() is not { TakesPointer: true, IsActive: true } graphic || !shown.Has(mesh.Part.Layer)
                    || !IsInside(mesh.Rectangle, point) || !canvas.Painter.IsInClip(mesh, point))
                    continue;
                if (all == null)
                    return graphic;
                all.Add(graphic.SceneObject);
            }
        }

        return null;
    }

    /// <summary>Whether graphics in front of a control, such as a modal dialog, block the pointer at its centre and near all its corners.</summary>
    public bool IsCovered(SceneObject control)
    {
        if (control.Get<UiRectangle>() is not { } rectangle || Canvas.Of(rectangle)?.Outermost is not { } root)
            return false;
        Vector4 area = rectangle.AreaInCanvas;
        foreach (Vector2 sample in (ReadOnlySpan<Vector2>)[new(0.5f, 0.5f), new(0.1f, 0.1f), new(0.9f, 0.1f), new(0.1f, 0.9f), new(0.9f, 0.9f)])
        {
            Vector2 point = new Vector2(area.X, area.Y) + new Vector2(area.Z - area.X, area.W - area.Y) * sample;
            // A control can be scrolled off the screen, where a dialog's backdrop doesn't reach.
            Vector2 screen = Vector2.Clamp(root.Pixels * root.Rectangle.Pivot + point * root.Scale, Vector2.One, root.Pixels - Vector2.One);
            if (Find(screen, inFrontOf: control.Transform) is null)
                return false;
        }

        return true;
    }

    /// <summary>Sorts the canvases front to back: overlays first, then by descending camera depth.</summary>
    private void SortCanvases()
    {
        canvases.Clear();
        List<Canvas> drawn = ui.OrderCanvases();
        for (int i = drawn.Count - 1; i >= 0; i--)
        {
            Canvas canvas = drawn[i];
            if (canvas.Camera is { } camera && (!camera.IsActive || camera.Target != null))
                continue;
            int place = canvases.Count;
            while (place > 0 && IsAbove(canvas, canvases[place - 1]))
                place--;
            canvases.Insert(place, canvas);
        }
    }

    /// <summary>Whether a is drawn over b. Returns false on a tie, which keeps the hierarchy order.</summary>
    private static bool IsAbove(Canvas a, Canvas b)
    {
        Camera? ofA = a.Camera, ofB = b.Camera;
        if (ReferenceEquals(ofA, ofB))
            return a.Order != b.Order ? a.Order > b.Order : ofA is not null && a.Distance < b.Distance;
        if (ofA is null || ofB is null)
            return ofA is null;
        return ofA.Depth != ofB.Depth ? ofA.Depth > ofB.Depth : ofA.InstanceId > ofB.InstanceId;
    }

    private static bool IsInside(UiRectangle rectangle, Vector2 point)
    {
        Matrix4 place = rectangle.InCanvas;
        float a = place[0, 0], b = place[0, 1], c = place[1, 0], d = place[1, 1], area = a * d - b * c;
        if (area == 0)
            return false;
        Vector2 from = point - new Vector2(place[0, 3], place[1, 3]);
        return rectangle.Rect.Contains(new Vector2(d * from.X - b * from.Y, a * from.Y - c * from.X) / area);
    }
}
