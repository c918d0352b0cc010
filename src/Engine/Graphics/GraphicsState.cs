namespace Engine.Graphics;

/// <summary>What drawing shares: the context, common textures and materials, global values.</summary>
internal sealed class GraphicsState
{
    private readonly Dictionary<string, Material> materials = [];

    /// <summary>Whether pictures are really drawn; without, all works in memory.</summary>
    public bool HasContext => false;

    /// <summary>Draw calls of the last frame.</summary>
    public int DrawCalls => 0;

    public Texture White { get; } = new(4, 4) { Name = "White" };

    /// <summary>The shared material of a built-in shader, without values of its own.</summary>
    public Material MaterialOf(string shader)
    {
        if (!materials.TryGetValue(shader, out Material? material) || material == null)
            materials[shader] = material = new Material(Shader.Find(shader) ?? new Shader { Name = shader }) { Name = shader };
        return material;
    }
}
