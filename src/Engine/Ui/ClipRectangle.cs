using Engine.Application;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Clips the graphics of its descendants to its rectangle.</summary>
public sealed class ClipRectangle : StageBehaviour
{
    private Vector4 padding;

    /// <summary>The inset of the clip edges: left, bottom, right, top.</summary>
    public Vector4 Padding
    {
        get => padding;
        set
        {
            padding = value;
            Module<UiState>.Current.MarkChanged();
        }
    }

    internal UiRectangle Rectangle { get; private set; } = null!;

    /// <summary>The visible area in root canvas space: left, bottom, right, top.</summary>
    internal Vector4 Edges()
    {
        Vector4 inwards = new(padding.X, padding.Y, -padding.Z, -padding.W);
        return Areas.TransformBounds(Rectangle.InCanvas, Rectangle.Edges + inwards);
    }

    internal override void Attached() => Rectangle = UiRectangle.Of(SceneObject);

    /// <inheritdoc/>
    protected override void OnEnabled() => Module<UiState>.Current.MarkStructureChanged();

    /// <inheritdoc/>
    protected override void OnDisabled() => Module<UiState>.Current.MarkStructureChanged();
}
