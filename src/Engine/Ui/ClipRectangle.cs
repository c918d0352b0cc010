using Engine.Scene;

namespace Engine.Ui;

/// <summary>Cuts off what stands below it at the edges of its rectangle.</summary>
public sealed class ClipRectangle : StageBehaviour
{
    /// <summary>How far the cut lies inside: left, bottom, right, top.</summary>
    public Vector4 Padding { get; set; }
}
