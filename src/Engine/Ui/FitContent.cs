using Engine.Application;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Resizes a rectangle to the preferred size of the label or layout on the same object.</summary>
public sealed class FitContent : StageBehaviour
{
    private bool width, height;
    private UiRectangle? rectangle;

    /// <summary>Whether the width is fitted.</summary>
    public bool Width { get => width; set => Change(ref width, value); }

    /// <summary>Whether the height is fitted.</summary>
    public bool Height { get => height; set => Change(ref height, value); }

    /// <summary>Fits the width immediately instead of waiting for the layout pass.</summary>
    public void FitWidthNow() => SetLength(0);

    /// <inheritdoc/>
    protected override void OnEnabled() => Module<UiState>.Current.Layouts.Mark(SceneObject);

    internal void Fit(int axis)
    {
        if (axis == 0 ? width : height)
            SetLength(axis);
    }

    internal override void Attached()
    {
        rectangle = UiRectangle.Of(SceneObject);
    }

    private void SetLength(int axis)
    {
        if (SceneObject.Get<ChildLayout>() is { IsActive: true } layout)
            rectangle!.SetSize(axis, layout.PreferredSize[axis]);
        else if (SceneObject.Get<Label>() is { } label)
            rectangle!.SetSize(axis, axis == 0 ? label.PreferredWidth : label.PreferredHeight);
    }

    private void Change(ref bool member, bool value)
    {
        member = value;
        if (IsActive)
            Module<UiState>.Current.Layouts.Mark(SceneObject);
    }
}
