using Engine.Application;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>A viewport onto larger content, scrolled by dragging or with the mouse wheel.</summary>
public sealed class ScrollView : StageBehaviour, IDragTarget, IWheelTarget
{
    private const float DragStart = 10, WheelStep = 60, Rounding = 0.01f;

    // Glide: the fraction of the speed left after one second. Spring: the rate at which overscroll springs back.
    private const float Glide = 0.1f, Spring = 12;

    private Vector2 speed, wheelLeft, moved;
    private Vector3 seen;
    private bool hasSeen;
    // The position that was set before the content could be measured, and where that has put the content.
    private (Vector2 Position, Vector2 Start)? awaited;
    private int fingers;

    /// <summary>The rectangle that scrolls.</summary>
    public UiRectangle? Content { get; set; }

    /// <summary>The viewport; null uses this object's own rectangle.</summary>
    public UiRectangle? View { get; set; }

    /// <summary>Whether horizontal scrolling is enabled.</summary>
    public bool Horizontal { get; set; } = true;

    /// <summary>Whether vertical scrolling is enabled.</summary>
    public bool Vertical { get; set; } = true;

    /// <summary>Whether the content can be pulled past its ends, from where it springs back.</summary>
    public bool Overshoot { get; set; } = true;

    /// <summary>The normalized scroll position: 0 at the left and bottom, 1 at the right and top; (0, 1) while everything fits.</summary>
    [NotStored]
    public Vector2 Position
    {
        get
        {
            if (Content == null)
                return default;
            Vector4 view = ViewArea, content = ContentArea;
            return new(Normalize(view.X - content.X, content.Z - content.X - view.Z + view.X, 0),
                Normalize(view.Y - content.Y, content.W - content.Y - view.W + view.Y, 1));
        }

        set
        {
            if (Content == null)
                return;
            // Rows that were just added count, too.
            Module<UiState>.Current.LayOutNow();
            Vector4 view = ViewArea, content = ContentArea;
            Vector2 hidden = Vector2.Max(default, new(content.Z - content.X - view.Z + view.X, content.W - content.Y - view.W + view.Y));
            speed = wheelLeft = default;
            // At a scale of 0 the content would only be moved away and back again, which would count as scrolling.
            if (HasSize)
                MoveContent(new Vector2(view.X - content.X, view.Y - content.Y) - hidden * value);
            awaited = IsMeasurable ? null : (value, Content.AnchoredPosition);
        }
    }

    /// <summary>Raised with the new <see cref="Position"/> in each frame in which the content has moved.</summary>
    public Signal<Vector2> Changed { get; set; } = new();

    float IDragTarget.UsesOf(Vector2 movement)
    {
        if (Content == null)
            return 0;
        // Content that fits only gets a drag that nothing around it can use.
        Vector2 scrolled = Vector2.Max(Vector2.Abs(Revealing(movement)), Vector2.Abs(Revealing(-movement)));
        float used = Math.Max(scrolled.Length(), Allowed(movement).Length() / 2);
        return used >= DragStart ? used : 0;
    }

    void IDragTarget.BeginDrag(PointerEvent e)
    {
        fingers++;
        speed = wheelLeft = default;
    }

    void IDragTarget.Drag(PointerEvent e)
    {
        UiRectangle view = ViewRectangle;
        if (Content == null || !view.ScreenToLocal(e.Position, e.PressCamera, out Vector2 now)
            || !view.ScreenToLocal(e.Position - e.Delta, e.PressCamera, out Vector2 before))
            return;
        Vector2 start = Content.AnchoredPosition;
        Pull(Allowed(now - before));
        moved += Content.AnchoredPosition - start;
    }

    // A drag can outlast the component's own pause, which has already forgotten it.
    void IDragTarget.EndDrag() => fingers = Math.Max(0, fingers - 1);

    bool IWheelTarget.TurnWheel(Vector2 turned)
    {
        if (Content == null)
            return false;
        // Touchpads report a little movement on the other axis, too.
        if (Horizontal != Vertical)
            turned = Math.Abs(turned.X) > Math.Abs(turned.Y) ? new(turned.X, 0) : new(0, turned.Y);
        // A vertical wheel also scrolls a view that only scrolls horizontally, unless it is a row of a page that the wheel scrolls.
        if (Horizontal && !Vertical && turned.X == 0 && Transform.Parent?.SceneObject.GetAbove<ScrollView>() is not { HidesRows: true })
            turned = new(-turned.Y, 0);
        Vector2 offset = Revealing(-turned * WheelStep);
        if (offset == default)
        {
            // At its end a list passes the wheel on to a page around it, but doesn't turn a pager sideways.
            return Vertical && turned.X == 0 && Transform.Parent?.SceneObject.GetAbove<ScrollView>() is { Vertical: false };
        }

        speed = default;
        wheelLeft += offset;
        return true;
    }

    /// <inheritdoc/>
    protected override void OnDisabled()
    {
        fingers = 0;
        speed = wheelLeft = default;
    }

    /// <inheritdoc/>
    protected override void OnLateFrame()
    {
        if (Content == null || !IsMeasurable)
            return;
        bool hasMoved = false;
        // The game may have moved the content itself since.
        if (awaited is var (position, start) && start == Content.AnchoredPosition)
        {
            Position = position;
            // Report even the first move: the rows in sight may be filled for the place before it.
            hasMoved = Vector2.Distance(start, Content.AnchoredPosition) > Rounding;
        }

        awaited = null;
        float seconds = Time.UnscaledDelta;
        if (fingers > 0)
            FollowSpeed(seconds);
        else if (speed != default || wheelLeft != default || Correction != default)
            Coast(seconds);

        Vector3 place = Content.Transform.LocalPosition;
        hasMoved |= hasSeen && place != seen;
        (seen, hasSeen) = (place, true);
        if (hasMoved)
            Changed.Invoke(Position);
    }

    /// <summary>Hidden rows aren't laid out, and a window that is just opening may have a scale of 0.</summary>
    private bool IsMeasurable => SceneObject.ActiveInTree && HasSize;

    private bool HasSize => ViewRectangle.InCanvas.InverseInPlane != default;

    private UiRectangle ViewRectangle => View.OrNull() ?? UiRectangle.Of(SceneObject);

    private Vector4 ViewArea => ViewRectangle.Edges;

    /// <summary>The content's bounds in viewport space. Smaller content is extended around its pivot to the viewport's size.</summary>
    private Vector4 ContentArea
    {
        get
        {
            Vector4 view = ViewArea, area = Areas.TransformBounds(ViewRectangle.InCanvas.InverseInPlane * Content!.InCanvas, Content.Edges);
            Vector2 slack = Vector2.Max(default, new(view.Z - view.X - area.Z + area.X, view.W - view.Y - area.W + area.Y));
            return area + new Vector4(-slack * Content.Pivot, slack.X * (1 - Content.Pivot.X), slack.Y * (1 - Content.Pivot.Y));
        }
    }

    /// <summary>How far the content must move to close any gap at the viewport's edges.</summary>
    private Vector2 Correction
    {
        get
        {
            Vector4 view = ViewArea, content = ContentArea;
            float x = content.X > view.X ? view.X - content.X : Math.Max(0, view.Z - content.Z);
            float y = content.W < view.W ? view.W - content.W : Math.Min(0, view.Y - content.Y);
            // Ignore gaps that are only rounding errors.
            return Allowed(new(Math.Abs(x) < Rounding ? 0 : x, Math.Abs(y) < Rounding ? 0 : y));
        }
    }

    private static float Normalize(float before, float hidden, float whenAllFits) => hidden > Rounding ? before / hidden : whenAllFits;

    private Vector2 Allowed(Vector2 offset) => new(Horizontal ? offset.X : 0, Vertical ? offset.Y : 0);

    /// <summary>The part of an offset that brings hidden content into view.</summary>
    private Vector2 Revealing(Vector2 offset)
    {
        Vector4 view = ViewArea, content = ContentArea;
        float x = offset.X > 0 ? view.X - content.X : content.Z - view.Z, y = offset.Y > 0 ? view.Y - content.Y : content.W - view.W;
        return Allowed(new(x > Rounding ? offset.X : 0, y > Rounding ? offset.Y : 0));
    }

    /// <summary>Whether some of the content is hidden above or below the viewport.</summary>
    private bool HidesRows => Content != null && Revealing(Vector2.UnitY) != Revealing(-Vector2.UnitY);

    private void MoveContent(Vector2 offset)
    {
        Content!.AnchoredPosition += offset;
        if (!Overshoot)
            Content.AnchoredPosition += Correction;
    }

    /// <summary>Moves the content, with growing resistance once it is past an end.</summary>
    private void Pull(Vector2 offset)
    {
        Vector2 before = Correction;
        MoveContent(offset);
        if (!Overshoot)
            return;
        Vector2 after = Correction;
        Rect view = ViewRectangle.Rect;
        Content!.AnchoredPosition += new Vector2(Resistance(before.X, after.X, view.Width), Resistance(before.Y, after.Y, view.Height));
    }

    private static float Resistance(float before, float after, float viewSize) => Math.Abs(after) <= Math.Abs(before) ? 0
        : (after - before) * (1 - 0.5f * Math.Max(0, 1 - 2 * Math.Abs(before) / Math.Max(1, viewSize)));

    private void FollowSpeed(float seconds)
    {
        if (seconds > 0)
            speed = Vector2.Lerp(speed, moved / seconds, Math.Min(1, seconds * 15));
        moved = default;
    }

    private void Coast(float seconds)
    {
        moved = default;
        Vector2 turned = wheelLeft * (1 - MathF.Exp(-20 * seconds));
        wheelLeft -= turned;
        if (wheelLeft.LengthSquared() < 1)
        {
            turned += wheelLeft;
            wheelLeft = default;
        }

        Vector2 gap = Correction;
        if (gap != default)
        {
            speed *= MathF.Exp(-Spring * seconds);
            Vector2 back = gap * (1 - MathF.Exp(-Spring * seconds));
            MoveContent((gap - back).LengthSquared() < 0.25f ? gap : back);
        }

        speed *= MathF.Pow(Glide, seconds);
        if (speed.LengthSquared() < 100)
            speed = default;
        Pull(turned + speed * seconds);
    }
}
