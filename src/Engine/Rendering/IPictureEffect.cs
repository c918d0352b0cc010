using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A component beside a camera that changes its finished picture; several work in order, each on the result before.</summary>
public interface IPictureEffect
{
    /// <summary>Draws the result from the picture.</summary>
    void Apply(TargetTexture picture, TargetTexture result);
}
