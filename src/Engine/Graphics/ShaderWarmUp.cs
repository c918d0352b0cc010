using Engine.Application;
using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A list of shader variants to compile ahead of their first use.</summary>
public sealed class ShaderWarmUp : EngineObject
{
    private readonly Material[] variants;

    internal ShaderWarmUp(Material[] variants) => this.variants = variants;

    /// <summary>Compiles all listed variants now, so that their first use doesn't stall a frame.</summary>
    public void WarmUp()
    {
        ThrowIfDestroyed();
        GraphicsState graphics = Module<GraphicsState>.Current;
        if (graphics.Device is not { } device)
            return;
        foreach (Material variant in variants)
        {
            foreach (ShaderPass pass in variant.Shader.Passes)
            {
                foreach (ProgramKind kind in Enum.GetValues<ProgramKind>())
                    pass.Program(device, variant.Variant(graphics.Keywords), kind);
            }
        }
    }

    internal override EngineObject CopyAsset() => new ShaderWarmUp(variants) { Name = Name + "(Clone)" };
}
