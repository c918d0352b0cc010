using Engine.Application;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Cuts off what stands below it at the edges of its rectangle.</summary>
public sealed class ClipRectangle : StageBehaviour
{
    private Vector4 padding;

    /// <summary>How far the cut lies inside: left, bottom, right, top.</summary>
    public Vector4 Padding
    {
        get => padding;
        set
        {
            padding = value;
            Module<UiState>.Current.NoteChange();
        }
    }

    internal UiRectangle Rectangle { get; private set; } = null!;

    /// <summary>What stays visible, in the space of the outermost canvas: left, bottom, right, top.</summary>
    internal Vector4 Edges()
    {
        Vector4 inwards = new(padding.X, padding.Y, -padding.Z, -padding.W);
        return Areas.Around(Rectangle.InCanvas, Rectangle.Edges + inwards);
    }

    internal override void Attached() => Rectangle = UiRectangle.Of(SceneObject);

    /// <inheritdoc/>
    protected override void OnEnabled() => Module<UiState>.Current.NoteStructure();

    /// <inheritdoc/>
    protected override void OnDisabled() => Module<UiState>.Current.NoteStructure();
}
