using System.Text.Json.Nodes;
using SharpGLTF.Schema2;

namespace Engine.Animation;

/// <summary>A material of a <see cref="ModelFile"/>, in the terms of the "Stage/Lit" shader.</summary>
public sealed class ModelMaterial
{
    /// <summary>The shader keyword that discards pixels whose alpha is below "_Cutoff".</summary>
    public const string CutoutKeyword = "_ALPHATEST_ON";

    private readonly Dictionary<string, float> values = [];

    internal ModelMaterial(string name) => Name = name;

    internal ModelMaterial(string name, Material source, ModelImage? image) : this(name)
    {
        Image = image;
        IsCutout = source.Alpha == AlphaMode.MASK;
        IsBlended = source.Alpha == AlphaMode.BLEND;
        IsDoubleSided = source.DoubleSided;
        if (source.FindChannel("BaseColor") is { Color: var color })
            Color = Srgb.FromLinear(color);
        if (IsCutout)
            values["_Cutoff"] = source.AlphaCutoff;
        foreach (var (key, extra) in source.Extras as JsonObject ?? [])
        {
            if (key.StartsWith('_') && extra is JsonValue value && value.TryGetValue(out float number))
                values[key] = number;
        }
    }

    /// <summary>The part name by which content refers to this material.</summary>
    public string Name { get; }

    /// <summary>The base colour factor, in sRGB.</summary>
    public Color Color { get; } = Color.White;

    /// <summary>The base colour texture, if any.</summary>
    public ModelImage? Image { get; }

    /// <summary>Whether the alpha mode is MASK.</summary>
    public bool IsCutout { get; }

    /// <summary>Whether the alpha mode is BLEND.</summary>
    public bool IsBlended { get; }

    /// <summary>Whether back faces are drawn too.</summary>
    public bool IsDoubleSided { get; }

    /// <summary>Shader properties: the alpha cutoff, and numeric custom properties ("extras") whose names start with an underscore.</summary>
    public IReadOnlyDictionary<string, float> Values => values;
}
