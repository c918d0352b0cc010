using Engine.Scene;

namespace Engine.Ui;

/// <summary>Places the rectangles directly below its own.</summary>
public abstract class ChildLayout : StageBehaviour
{
    /// <summary>The active ones, in sibling order.</summary>
    public IReadOnlyList<UiRectangle> Children => [];

    /// <summary>Finds the wanted width; the children have done so.</summary>
    protected virtual void MeasureHorizontal() { }

    /// <summary>Finds the wanted height; all widths are set.</summary>
    protected virtual void MeasureVertical() { }

    /// <summary>Places and sizes the children from left to right.</summary>
    protected virtual void ArrangeHorizontal() { }

    /// <summary>Places and sizes the children from top to bottom.</summary>
    protected virtual void ArrangeVertical() { }
}
