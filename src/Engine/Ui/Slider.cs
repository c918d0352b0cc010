using Engine.Scene;

namespace Engine.Ui;

/// <summary>A control for choosing a number by dragging horizontally.</summary>
public sealed class Slider : Control, IDragTarget
{
    private const float DragStart = 2;

    private float min, max = 1, value;
    private UiRectangle? fill, handle;
    private float grabbedAt;

    /// <summary>The smallest value.</summary>
    public float Min
    {
        get => min;
        set
        {
            min = value;
            Change(this.value, sendEvents: true);
        }
    }

    /// <summary>The largest value.</summary>
    public float Max
    {
        get => max;
        set
        {
            max = value;
            Change(this.value, sendEvents: true);
        }
    }

    /// <summary>The current value, clamped between <see cref="Min"/> and <see cref="Max"/>.</summary>
    public float Value { get => value; set => Change(value, sendEvents: true); }

    /// <summary>The normalized value: 0 at <see cref="Min"/>, 1 at <see cref="Max"/>.</summary>
    [NotStored]
    public float Position
    {
        get => max == min ? 0 : Math.Clamp((value - min) / (max - min), 0, 1);
        set => Value = min + (max - min) * Math.Clamp(value, 0, 1);
    }

    /// <summary>The rectangle that grows with the value.</summary>
    public UiRectangle? Fill
    {
        get => fill;
        set
        {
            fill = value;
            ShowValue();
        }
    }

    /// <summary>The rectangle that moves with the value.</summary>
    public UiRectangle? Handle
    {
        get => handle;
        set
        {
            handle = value;
            ShowValue();
        }
    }

    /// <summary>Raised with the new value when the player or code changes it.</summary>
    public Signal<float> Changed { get; set; } = new();

    /// <summary>Sets the value without raising <see cref="Changed"/>.</summary>
    public void SetSilently(float value) => Change(value, sendEvents: false);

    float IDragTarget.UsesOf(Vector2 movement) =>
        CanInteract() && Math.Abs(movement.X) >= Math.Max(DragStart, Math.Abs(movement.Y)) ? Math.Abs(movement.X) : 0;

    void IDragTarget.BeginDrag(PointerEvent e) { }

    void IDragTarget.Drag(PointerEvent e) => Follow(e);

    void IDragTarget.EndDrag() { }

    /// <inheritdoc/>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowValue();
    }

    private protected override void Pressed(PointerEvent e)
    {
        // Remember where the handle was grabbed, so that it doesn't jump to centre under the pointer.
        grabbedAt = handle != null && handle.ScreenToLocal(e.Position, e.PressCamera, out Vector2 local) && handle.Rect.Contains(local)
            ? local.X - handle.Rect.X - handle.Rect.Width / 2 : 0;
        Follow(e);
    }

    private void Follow(PointerEvent e)
    {
        UiRectangle track = (handle.OrNull() ?? fill)?.Transform.Parent?.SceneObject.Get<UiRectangle>() ?? UiRectangle.Of(SceneObject);
        if (CanInteract() && track.ScreenToLocal(e.Position, e.PressCamera, out Vector2 local) && track.Rect.Width > 0)
            Position = (local.X - grabbedAt - track.Rect.X) / track.Rect.Width;
    }

    private void Change(float wanted, bool sendEvents)
    {
        wanted = float.IsNaN(wanted) ? min : Math.Max(Math.Min(min, max), Math.Min(Math.Max(min, max), wanted));
        bool hasChanged = wanted != value;
        value = wanted;
        ShowValue();
        if (hasChanged && sendEvents)
            Changed.Invoke(value);
    }

    private void ShowValue()
    {
        float position = Position;
        if (fill != null)
        {
            fill.AnchorMin = new(0, fill.AnchorMin.Y);
            fill.AnchorMax = new(position, fill.AnchorMax.Y);
        }

        if (handle != null)
        {
            handle.AnchorMin = new(position, handle.AnchorMin.Y);
            handle.AnchorMax = new(position, handle.AnchorMax.Y);
        }
    }
}
