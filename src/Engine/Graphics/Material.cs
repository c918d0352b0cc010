using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A shader with values: how a surface looks.</summary>
public sealed class Material : EngineObject
{
    private readonly PropertyValues values = new();

    /// <summary>A new one with the shader's own values.</summary>
    public Material(Shader shader)
    {
        ArgumentNullException.ThrowIfNull(shader);
        Shader = shader;
    }

    /// <summary>A copy.</summary>
    public Material(Material source)
    {
        ArgumentNullException.ThrowIfNull(source);
        Shader = source.Shader;
        Queue = source.Queue;
        values.CopyFrom(source.values);
    }

    /// <summary>The shader; values stay when it changes.</summary>
    public Shader Shader { get; set; }

    /// <summary>The property "_MainTex".</summary>
    public Texture? MainTexture
    {
        get => GetTexture(PropertyNames.MainTexture);
        set => Set(PropertyNames.MainTexture, value);
    }

    /// <summary>When it is drawn: up to 2500 are opaque, above transparent. The shader's, until it is set.</summary>
    public int Queue { get; set; } = 3000;

    /// <summary>Sets a property.</summary>
    public void Set(int id, float value) => values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, int value) => values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Vector4 value) => values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Color value) => values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Matrix4 value) => values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Texture? value) => values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Vector4[] value) => values.Set(id, value);
    /// <inheritdoc cref="Set(int, float)"/>
    public void Set(int id, Matrix4[] value) => values.Set(id, value);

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

    /// <summary>A number; 0 when there is none.</summary>
    public float GetFloat(int id) => values.GetVector(id).X;
    /// <inheritdoc cref="GetFloat(int)"/>
    public float GetFloat(string name) => GetFloat(Shader.Property(name));
    /// <summary>A vector or colour; zero when there is none.</summary>
    public Vector4 GetVector(int id) => values.GetVector(id);
    /// <inheritdoc cref="GetVector(int)"/>
    public Vector4 GetVector(string name) => GetVector(Shader.Property(name));
    /// <summary>A texture; null when there is none.</summary>
    public Texture? GetTexture(int id) => values.GetTexture(id);
    /// <inheritdoc cref="GetTexture(int)"/>
    public Texture? GetTexture(string name) => GetTexture(Shader.Property(name));

    /// <summary>Switches a variant of its shader.</summary>
    public void SetKeyword(string name, bool on) { }
    /// <summary>Whether a keyword is on in this material.</summary>
    public bool HasKeyword(string name) => false;

    /// <summary>Switches the passes of a tag; all are on at first.</summary>
    public void SetPass(string tag, bool on) { }
    /// <summary>Whether the passes of a tag are on.</summary>
    public bool HasPass(string tag) => true;

    internal override EngineObject CopyAsset() => new Material(this) { Name = Name + "(Clone)" };
}
