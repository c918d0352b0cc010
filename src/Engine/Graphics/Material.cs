using Engine.Application;
using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A shader together with its property values and keywords.</summary>
public sealed class Material : EngineObject, IShaderProperties
{
    private readonly KeywordSet keywords = new(), disabledPasses = new();
    private Shader shader;
    private int? queue;
    private (Shader? Shader, int Own, int All) variantOf;
    private ulong variant;

    /// <summary>Creates a material with the shader's default values. The caller owns it.</summary>
    public Material(Shader shader)
    {
        ArgumentNullException.ThrowIfNull(shader);
        this.shader = shader;
    }

    /// <summary>Copies a material; the textures are shared. The caller owns the copy.</summary>
    public Material(Material source)
    {
        ArgumentNullException.ThrowIfNull(source);
        source.ThrowIfDestroyed();
        Name = source.Name;
        shader = source.shader;
        queue = source.queue;
        IsBlended = source.IsBlended;
        IsDoubleSided = source.IsDoubleSided;
        Values.CopyFrom(source.Values);
        keywords.CopyFrom(source.keywords);
        disabledPasses.CopyFrom(source.disabledPasses);
    }

    /// <summary>The shader. Property values and keywords are kept when it changes.</summary>
    public Shader Shader
    {
        get => shader;
        set
        {
            ArgumentNullException.ThrowIfNull(value);
            if (!ReferenceEquals(shader, value))
                ShaderSince = Clocks.Latest.Now;
            shader = value;
        }
    }

    /// <summary>The property "_MainTex".</summary>
    public Texture? MainTexture
    {
        get => GetTexture(PropertyNames.MainTexture);
        set => Values.Set(PropertyNames.MainTexture, value);
    }

    /// <summary>The render queue: up to 2500 is opaque, above that transparent. Defaults to the shader's queue; 3000 for blended materials.</summary>
    public int Queue { get => queue ?? (IsBlended ? Math.Max(3000, shader.Queue) : shader.Queue); set => queue = value; }

    /// <summary>Makes opaque colour passes blend by alpha without writing depth.</summary>
    public bool IsBlended { get; set; }

    /// <summary>Draws back faces too, in every pass.</summary>
    public bool IsDoubleSided { get; set; }

    /// <summary>The number of passes in the shader.</summary>
    public int PassCount => shader.Passes.Length;

    /// <summary>Reads a float property, falling back to the shader's default and then to 0.</summary>
    public float GetFloat(int id) => GetVector(id).X;
    /// <inheritdoc cref="GetFloat(int)"/>
    public float GetFloat(string name) => GetFloat(Shader.Property(name));
    /// <summary>Reads a vector or colour property, falling back to the shader's default and then to zero.</summary>
    public Vector4 GetVector(int id) => Values.GetVector(id) ?? shader.Defaults.GetVector(id) ?? default;
    /// <inheritdoc cref="GetVector(int)"/>
    public Vector4 GetVector(string name) => GetVector(Shader.Property(name));
    /// <summary>Reads a texture property; null when this material sets none or the texture was destroyed.</summary>
    public Texture? GetTexture(int id) => Values.GetTexture(id);
    /// <inheritdoc cref="GetTexture(int)"/>
    public Texture? GetTexture(string name) => GetTexture(Shader.Property(name));

    /// <summary>Enables or disables a shader keyword for this material.</summary>
    public void SetKeyword(string name, bool on) => keywords.Set(name, on);
    /// <summary>Whether a keyword is enabled on this material; global keywords don't count.</summary>
    public bool HasKeyword(string name) => keywords.Has(name);

    /// <summary>Enables or disables the passes with this tag. All passes are enabled by default.</summary>
    public void SetPass(string tag, bool on) => disabledPasses.Set(tag, !on);
    /// <summary>Whether the passes with this tag are enabled.</summary>
    public bool HasPass(string tag) => !disabledPasses.Has(tag);

    internal PropertyValues Values { get; } = new();

    PropertyValues IShaderProperties.Values => Values;

    /// <summary>The game time at which the shader was assigned, from which the "_SinceShader" uniform counts.</summary>
    internal double ShaderSince { get; private set; } = Clocks.Latest.Now;

    /// <summary>The render state of a pass with this material's overrides.</summary>
    internal PassState StateOf(ShaderPass pass)
    {
        PassState state = IsDoubleSided ? pass.State with { Cull = Cull.Off } : pass.State;
        return IsBlended && state is { WritesColor: true, Blend: Blend.Off } ? state with { Blend = Blend.Alpha, WritesDepth = false } : state;
    }

    /// <summary>A bit mask of the shader's keywords that are enabled on this material or globally.</summary>
    internal ulong Variant(KeywordSet globalKeywords)
    {
        if (shader.Keywords.Length == 0)
            return 0;
        var now = (shader, keywords.Version, globalKeywords.Version);
        if (variantOf == now)
            return variant;
        variantOf = now;
        variant = 0;
        for (int i = 0; i < shader.Keywords.Length; i++)
        {
            if (keywords.Has(shader.Keywords[i]) || globalKeywords.Has(shader.Keywords[i]))
                variant |= 1ul << i;
        }

        return variant;
    }

    /// <summary>The bits of <see cref="Variant"/> that this material takes over from a material that it overrides.</summary>
    internal ulong VariantOf(Material overridden)
    {
        ulong bits = 0;
        for (int i = 0; i < shader.Keywords.Length; i++)
        {
            if (overridden.HasKeyword(shader.Keywords[i]) || Array.IndexOf(overridden.shader.Defines, shader.Keywords[i]) >= 0)
                bits |= 1ul << i;
        }

        return bits;
    }

    internal override EngineObject CopyAsset() => new Material(this) { Name = Name + "(Clone)" };
}
