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
        Rect rect = Rectangle.Rect;
        return Areas.Around(Rectangle.InCanvas,
            new(rect.X + padding.X, rect.Y + padding.Y, rect.X + rect.Width - padding.Z, rect.Y + rect.Height - padding.W));
    }

    internal override void Attached() => Rectangle = SceneObject.Get<UiRectangle>() ?? SceneObject.Add<UiRectangle>();

    /// <inheritdoc/>
    protected override void OnEnabled() => Module<UiState>.Current.NoteStructure();

    /// <inheritdoc/>
    protected override void OnDisabled() => Module<UiState>.Current.NoteStructure();
}
