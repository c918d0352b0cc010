namespace Engine.Graphics;

/// <summary>The data of one instance in an instanced draw call, laid out as the GPU reads it: a matrix and eight floats.</summary>
internal struct Instance
{
    public Matrix4 Matrix;
    private Vector4 first, second;

    public readonly Vector4 First => first;
    public readonly Vector4 Second => second;

    public void Set(InstanceProperty property, Vector4 value)
    {
        ref Vector4 half = ref property.Start < 4 ? ref first : ref second;
        if (property.IsVector)
            half = value;
        else
            half[property.Start % 4] = value.X;
    }
}

/// <summary>A shader property that can differ per instance, and its location among an instance's eight floats.</summary>
/// <param name="Start">The index of its first float, 0 to 7.</param>
/// <param name="IsVector">Whether it takes four floats instead of one.</param>
internal sealed record InstanceProperty(string Name, int Start, bool IsVector)
{
    private const int MaxFloats = 8;

    public int Id { get; } = Shader.Property(Name);

    /// <summary>Assigns each property its floats: four aligned ones if its default is a vector, otherwise one. Throws when they don't fit.</summary>
    public static InstanceProperty[] Layout(string[] names, PropertyValues defaults)
    {
        var properties = new InstanceProperty[names.Length];
        int next = 0;
        for (int i = 0; i < names.Length; i++)
        {
            ref PropertyValue defaultValue = ref defaults.Find(Shader.Property(names[i]));
            bool isVector = !System.Runtime.CompilerServices.Unsafe.IsNullRef(ref defaultValue) && defaultValue.Kind == PropertyKind.Vector;
            if (isVector)
                next = (next + 3) / 4 * 4;
            properties[i] = new(names[i], next, isVector);
            next += isVector ? 4 : 1;
        }

        return next <= MaxFloats ? properties : throw new InvalidDataException($"\"perInstance\" has room for {MaxFloats} numbers.");
    }

    /// <summary>The GLSL declaration: a uniform, or in an instanced program a macro for the instance attribute.</summary>
    public string Declare(bool isVertex, bool isInstanced)
    {
        if (!isInstanced)
            return $"uniform {(IsVector ? "vec4" : "float")} {Name};";
        string half = (isVertex ? "aInstance" : "vInstance") + Start / 4;
        return $"#define {Name} {half}{(IsVector ? "" : "." + "xyzw"[Start % 4])}";
    }
}
