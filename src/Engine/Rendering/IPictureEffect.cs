using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A post-processing effect on a camera's object. Several effects are chained in component order.</summary>
public interface IPictureEffect
{
    /// <summary>Draws the processed image into <paramref name="result"/>. Keep neither texture. An exception is logged and skips the effect.</summary>
    void Apply(TargetTexture picture, TargetTexture result);
}
