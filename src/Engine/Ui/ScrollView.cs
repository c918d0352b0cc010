using Engine.Scene;

namespace Engine.Ui;

/// <summary>A window on a larger content that is dragged and turned by the wheel.</summary>
public sealed class ScrollView : StageBehaviour
{
    /// <summary>What moves.</summary>
    public UiRectangle? Content { get; set; }
    /// <summary>The window; its own rectangle when unset.</summary>
    public UiRectangle? View { get; set; }
    /// <summary>Whether it moves to the sides.</summary>
    public bool Horizontal { get; set; } = true;
    /// <summary>Whether it moves up and down.</summary>
    public bool Vertical { get; set; } = true;
    /// <summary>Whether the content can be pulled over its end and springs back.</summary>
    public bool Overshoot { get; set; } = true;
    /// <summary>Which part is shown: 0 the left and lower end, 1 the right and upper one.</summary>
    [NotStored]
    public Vector2 Position { get; set; }
    /// <summary>The content has moved.</summary>
    public Signal<Vector2> Changed { get; set; } = new();
}
