using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using QUON.Resource;

namespace QUON.Common;

/// <summary>Tints the listed renderers of an effect. Sits on the root of its template.</summary>
public class ParticleHelper : StageBehaviour
{
    public DrawnSprite?[] spriteRenders = [];
    public Renderer?[] renders = [];
    /// <summary>The property that takes the colour.</summary>
    public string colorShaderName = "_TintColor";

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
            if (renderer != null)
                RendererData.WriteColor(renderer, property, col);
        }
    }

    protected override void OnCreated() => property = Shader.Property(colorShaderName);
}
