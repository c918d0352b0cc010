using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

namespace QUON.Common;

/// <summary>Colours an effect.</summary>
public class ParticleHelper : StageBehaviour
{
    public DrawnSprite?[] spriteRenders = [];
    public Renderer?[] renders = [];
    /// <summary>The property that takes the colour.</summary>
    public string colorShaderName = "_TintColor";

    private static readonly PropertyBlock block = new();

    private int property;

    public void SetColor(Color col)
    {
        foreach (DrawnSprite? sprite in spriteRenders)
        {
            if (sprite != null)
                sprite.Color = col;
        }

        foreach (Renderer? renderer in renders)
        {
            if (renderer == null)
                continue;
            renderer.ReadBlock(block);
            block.Set(property, col);
            renderer.WriteBlock(block);
        }
    }

    protected override void OnCreated() => property = Shader.Property(colorShaderName);
}
