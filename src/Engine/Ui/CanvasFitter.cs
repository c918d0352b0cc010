using Engine.Scene;

namespace Engine.Ui;

/// <summary>Scales a canvas so that it looks alike on screens of all sizes.</summary>
public sealed class CanvasFitter : StageBehaviour
{
    /// <summary>The size of the screen for which the canvas was made.</summary>
    public Vector2 Reference { get; set; } = new(1080, 1920);
    /// <summary>Which side of it counts: 0 the width, 1 the height, or something between.</summary>
    public float Match { get; set; }
}
