using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Base class of layouts, which position the rectangles of their direct children.</summary>
public abstract class ChildLayout : StageBehaviour
{
    private readonly List<UiRectangle> found = [];
    private UiRectangle[] children = [];

    /// <summary>The rectangles of the active children, in sibling order.</summary>
    public IReadOnlyList<UiRectangle> Children => Rectangles;

    /// <summary><see cref="Children"/> as an array, which foreach enumerates without allocating.</summary>
    private protected UiRectangle[] Rectangles
    {
        get
        {
            found.Clear();
            foreach (Transform child in Transform.Children)
            {
                if (child.OrNull() is { SceneObject.Active: true, Placement: UiRectangle rectangle })
                    found.Add(rectangle);
            }

            // A new array, so that a loop over the old one can finish.
            if (!CollectionsMarshal.AsSpan(found).SequenceEqual(children))
                children = [.. found];
            return children;
        }
    }

    /// <summary>Computes the preferred width; called after the children have computed theirs.</summary>
    protected virtual void MeasureHorizontal() { }

    /// <summary>Computes the preferred height; called after all widths are set.</summary>
    protected virtual void MeasureVertical() { }

    /// <summary>Places and sizes the children from left to right.</summary>
    protected virtual void ArrangeHorizontal() { }

    /// <summary>Places and sizes the children from top to bottom.</summary>
    protected virtual void ArrangeVertical() { }

    /// <inheritdoc/>
    protected override void OnEnabled() => Module<UiState>.Current.Layouts.Add(this);

    /// <inheritdoc/>
    protected override void OnDisabled()
    {
        Module<UiState>.Current.Layouts.Remove(this);
        Module<UiState>.Current.Layouts.Mark(SceneObject);
    }

    internal UiRectangle Rectangle { get; private set; } = null!;

    /// <summary>The size needed to show all children.</summary>
    internal virtual Vector2 PreferredSize
    {
        get
        {
            // The default for layouts that don't override this: the children's extent from the top left corner.
            Vector2 size = default;
            Rect own = Rectangle.Rect;
            foreach (UiRectangle child in Rectangles)
            {
                Vector3 pivot = child.Transform.LocalPosition;
                Rect rect = child.Rect;
                size = Vector2.Max(size, new(pivot.X + rect.X + rect.Width - own.X, own.Y + own.Height - pivot.Y - rect.Y));
            }

            return size;
        }
    }

    internal void Measure(int axis)
    {
        if (axis == 0)
            MeasureHorizontal();
        else
            MeasureVertical();
    }

    internal void Arrange(int axis)
    {
        if (axis == 0)
            ArrangeHorizontal();
        else
            ArrangeVertical();
    }

    /// <summary>Whether children were added, removed or reordered since the last call, or taken from a pool again.</summary>
    internal bool HaveChildrenChanged()
    {
        var hash = new HashCode();
        foreach (UiRectangle child in Rectangles)
            hash.Add((child.InstanceId, child.SceneObject.Life));
        int now = hash.ToHashCode();
        bool hasChanged = now != seenChildren;
        seenChildren = now;
        return hasChanged;
    }

    internal override void Attached() => Rectangle = UiRectangle.Of(SceneObject);

    private int seenChildren;

    /// <summary>Whether the layout takes its own size from the children, which then can't take theirs from it.</summary>
    private protected bool IsFitted(int axis) => SceneObject.Get<FitContent>() is { } fit && (axis == 0 ? fit.Width : fit.Height);

    /// <summary>Positions a child at the given distance from the left edge (axis 0) or the top edge (axis 1).</summary>
    /// <param name="canStretch">Whether a child whose anchors stretch it keeps them, so that it follows each resize.</param>
    private protected static void Place(UiRectangle child, int axis, float start, bool canStretch = false)
    {
        Vector2 min = child.AnchorMin, max = child.AnchorMax, position = child.AnchoredPosition;
        if (!canStretch || min[axis] == max[axis])
        {
            float length = child.Size[axis];
            min[axis] = max[axis] = axis;
            (child.AnchorMin, child.AnchorMax) = (min, max);
            child.SetSize(axis, length);
        }

        position[axis] = axis == 0 ? start + child.Pivot.X * child.SizeDifference.X : -start - (1 - child.Pivot.Y) * child.SizeDifference.Y;
        child.AnchoredPosition = position;
    }

    private protected void Change<T>(ref T member, T value)
    {
        if (EqualityComparer<T>.Default.Equals(member, value))
            return;
        member = value;
        if (IsActive)
            Module<UiState>.Current.Layouts.Mark(SceneObject);
    }
}
