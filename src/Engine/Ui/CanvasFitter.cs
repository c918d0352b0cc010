using Engine.Scene;

namespace Engine.Ui;

/// <summary>Scales a canvas so that it looks alike on screens of all sizes.</summary>
public sealed class CanvasFitter : StageBehaviour
{
    private Vector2 reference = new(1080, 1920);
    private float match;

    /// <summary>The screen resolution that the UI was designed for.</summary>
    public Vector2 Reference
    {
        get => reference;
        set
        {
            reference = value;
            Fit();
        }
    }

    /// <summary>Which dimension of <see cref="Reference"/> the scale matches: 0 the width, 1 the height, or a blend of both.</summary>
    public float Match
    {
        get => match;
        set
        {
            match = value;
            Fit();
        }
    }

    /// <summary>Pixels per canvas unit on a screen of the given size.</summary>
    internal float ScaleFor(Vector2 pixels)
    {
        float perPixel = (1 - match) * reference.X / pixels.X + match * reference.Y / pixels.Y;
        return perPixel > 0 && float.IsFinite(perPixel) ? 1 / perPixel : 1;
    }

    /// <inheritdoc/>
    protected override void OnEnabled() => Fit();

    /// <inheritdoc/>
    protected override void OnDisabled() => Fit();

    private void Fit() => SceneObject.Get<Canvas>()?.Refit();
}
