using Engine.Application;
using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A shader with values: how a surface looks.</summary>
public sealed class Material : EngineObject
{
    private readonly KeywordSet keywords = new(), passesOff = new();
    private Shader shader;
    private int? queue;
    private (Shader? Shader, int Own, int All) variantOf;
    private ulong variant;

    /// <summary>A new one with the shader's own values.</summary>
    public Material(Shader shader)
    {
        ArgumentNullException.ThrowIfNull(shader);
        this.shader = shader;
    }

    /// <summary>A copy.</summary>
    public Material(Material source)
    {
        ArgumentNullException.ThrowIfNull(source);
        source.ThrowIfDestroyed();
        (Name, shader, queue) = (source.Name, source.shader, source.queue);
        IsBlended = source.IsBlended;
        IsDoubleSided = source.IsDoubleSided;
        Values.CopyFrom(source.Values);
        keywords.CopyFrom(source.keywords);
        passesOff.CopyFrom(source.passesOff);
    }

    /// <summary>The shader; values stay when it changes.</summary>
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
        set => Set(PropertyNames.MainTexture, value);
    }

    /// <summary>When it is drawn: up to 2500 are opaque, above transparent. The shader's, until it is set.</summary>
    public int Queue { get => queue ?? shader.Queue; set => queue = value; }

    /// <summary>Makes opaque colour passes blend by alpha without writing depth. Use it with a transparent <see cref="Queue"/>.</summary>
    public bool IsBlended { get; set; }

    /// <summary>Draws back faces too, in every pass.</summary>
    public bool IsDoubleSided { get; set; }

    /// <summary>The number of passes of its shader.</summary>
    public int PassCount => shader.Passes.Length;

    /// <summary>Sets a property.</summary>
    public void Set(int id, float value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, int value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Vector4 value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Color value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Matrix4 value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Texture? value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Vector4[] value) => Values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Matrix4[] value) => Values.Set(id, value);

    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, float value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, int value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, Vector4 value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, Color value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, Matrix4 value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, Texture? value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, Vector4[] value) => Set(Shader.Property(name), value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(string name, Matrix4[] value) => Set(Shader.Property(name), value);

    /// <summary>A number, the shader's own until it is set; 0 when there is none.</summary>
    public float GetFloat(int id) => GetVector(id).X;
    /// <inheritdoc cref="GetFloat(int)"/>
    public float GetFloat(string name) => GetFloat(Shader.Property(name));
    /// <summary>A vector or colour, the shader's own until it is set; zero when there is none.</summary>
    public Vector4 GetVector(int id) => Values.GetVector(id) ?? shader.Defaults.GetVector(id) ?? default;
    /// <inheritdoc cref="GetVector(int)"/>
    public Vector4 GetVector(string name) => GetVector(Shader.Property(name));
    /// <summary>A texture; null when none is set.</summary>
    public Texture? GetTexture(int id) => Values.GetTexture(id);
    /// <inheritdoc cref="GetTexture(int)"/>
    public Texture? GetTexture(string name) => GetTexture(Shader.Property(name));

    /// <summary>Switches a variant of its shader.</summary>
    public void SetKeyword(string name, bool on) => keywords.Set(name, on);
    /// <summary>Whether a keyword is on in this material.</summary>
    public bool HasKeyword(string name) => keywords.Has(name);

    /// <summary>Switches the passes of a tag; all are on at first.</summary>
    public void SetPass(string tag, bool on) => passesOff.Set(tag, !on);
    /// <summary>Whether the passes of a tag are on.</summary>
    public bool HasPass(string tag) => !passesOff.Has(tag);

    internal PropertyValues Values { get; } = new();

    /// <summary>The game's clock when it got its shader.</summary>
    internal double ShaderSince { get; private set; } = Clocks.Latest.Now;

    /// <summary>The render state of a pass with this material's overrides.</summary>
    internal PassState StateOf(ShaderPass pass)
    {
        PassState state = IsDoubleSided ? pass.State with { Cull = Cull.Off } : pass.State;
        return IsBlended && state is { WritesColor: true, Blend: Blend.Off } ? state with { Blend = Blend.Alpha, WritesDepth = false } : state;
    }

    /// <summary>The shader's keywords that are on here or everywhere, a bit for each.</summary>
    internal ulong Variant(KeywordSet everywhere)
    {
        if (shader.Keywords.Length == 0)
            return 0;
        var now = (shader, keywords.Version, everywhere.Version);
        if (variantOf == now)
            return variant;
        variantOf = now;
        variant = 0;
        for (int i = 0; i < shader.Keywords.Length; i++)
        {
            if (keywords.Has(shader.Keywords[i]) || everywhere.Has(shader.Keywords[i]))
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
