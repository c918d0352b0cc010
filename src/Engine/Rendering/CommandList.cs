using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Records rendering commands for later execution.</summary>
public sealed class CommandList : IDisposable
{
    private readonly List<Command> commands = [];
    private readonly List<Vector4> vectors = [];
    private readonly List<Matrix4> matrices = [];

    /// <summary>Creates an empty list. The name appears in graphics debuggers.</summary>
    public CommandList(string name) => Name = name;

    internal string Name { get; set; }

    internal bool IsFree { get; set; }

    internal ReadOnlySpan<Command> Commands => CollectionsMarshal.AsSpan(commands);

    /// <summary>The elements of all recorded arrays; a command holds its range.</summary>
    internal ReadOnlySpan<Vector4> Vectors => CollectionsMarshal.AsSpan(vectors);
    internal ReadOnlySpan<Matrix4> Matrices => CollectionsMarshal.AsSpan(matrices);

    /// <summary>Rents an empty list from the pool; return it with <see cref="GiveBack"/>.</summary>
    public static CommandList Rent(string name) => Module<CommandRunner>.Current.Rent(name);

    /// <summary>Two triangles that cover a whole target.</summary>
    public static Mesh FullScreen => Module<GraphicsState>.Current.FullScreen;

    /// <summary>Clears the list and returns it to the pool. Don't use it afterwards.</summary>
    public void GiveBack()
    {
        Clear();
        Module<CommandRunner>.Current.GiveBack(this);
    }

    /// <summary>Executes the commands and keeps them. Outside a camera's rendering they draw to the screen.</summary>
    public void Execute() => Module<CommandRunner>.Current.Run(this);

    /// <summary>Executes the commands, then clears the list.</summary>
    public void Flush()
    {
        Execute();
        Clear();
    }

    /// <summary>Removes all commands.</summary>
    public void Clear()
    {
        commands.Clear();
        vectors.Clear();
        matrices.Clear();
    }

    /// <summary>Removes all commands; the list holds no native resources.</summary>
    public void Dispose() => Clear();

    /// <summary>Rents a temporary render target for <see cref="Target.Named"/>, and binds it to the global shader property with this id.</summary>
    public void RentTarget(int id, in TextureInfo info) => commands.Add(new() { Kind = CommandKind.RentTarget, Id = id, Info = info });

    /// <summary>Releases the temporary render target that was rented under this id.</summary>
    public void GiveBackTarget(int id) => commands.Add(new() { Kind = CommandKind.GiveBackTarget, Id = id });

    /// <summary>Sets the render target for the following commands, and resets the viewport to cover it.</summary>
    public void SetTarget(Target color, Target depth = default) => commands.Add(new() { Kind = CommandKind.SetTarget, First = color, Second = depth });

    /// <summary>Clears the whole current render target, regardless of the viewport.</summary>
    public void ClearTarget(ClearParts parts, Color color = default) =>
        commands.Add(new() { Kind = CommandKind.ClearTarget, Parts = parts, Vector = new(color.R, color.G, color.B, color.A) });

    /// <summary>Sets the viewport within the current render target.</summary>
    public void SetViewport(Rect pixels) =>
        commands.Add(new() { Kind = CommandKind.SetViewport, Vector = new(pixels.X, pixels.Y, pixels.Width, pixels.Height) });

    /// <summary>Sets the view and projection matrices for the following commands.</summary>
    public void SetCamera(Matrix4 view, Matrix4 projection) => commands.Add(new() { Kind = CommandKind.SetCamera, Matrix = view, Projection = projection });

    /// <summary>Copies a depth buffer into a depth or colour texture.</summary>
    public void CopyDepth(Target source, Target target) => commands.Add(new() { Kind = CommandKind.CopyDepth, First = source, Second = target });

    /// <summary>Draws one target over another, then restores the current render target. The shader reads the source as "_SourceTex".</summary>
    public void Blit(Target source, Target target, Material? material = null, int pass = 0) =>
        commands.Add(new() { Kind = CommandKind.Blit, First = source, Second = target, Material = material, Id = pass });

    /// <summary>Like <see cref="Blit"/> without a material, but takes the nearest texel instead of filtering.</summary>
    public void BlitUnfiltered(Target source, Target target) => Blit(source, target, Module<GraphicsState>.Current.MaterialOf("Hidden/Copy"), pass: 1);

    /// <summary>Draws a mesh with one pass of a material.</summary>
    public void DrawMesh(Mesh mesh, Matrix4 place, Material material, int pass = 0)
    {
        ArgumentNullException.ThrowIfNull(mesh);
        ArgumentNullException.ThrowIfNull(material);
        commands.Add(new() { Kind = CommandKind.DrawMesh, Mesh = mesh, Matrix = place, Material = material, Id = pass });
    }

    /// <summary>Draws a full-screen quad with one pass of a material.</summary>
    public void DrawFullScreen(Material material, int pass = 0)
    {
        ArgumentNullException.ThrowIfNull(material);
        commands.Add(new() { Kind = CommandKind.DrawFullScreen, Material = material, Id = pass });
    }

    /// <summary>Sets a property for all shaders; a value on the material takes precedence. Arrays are copied when recorded.</summary>
    public void SetGlobal(int id, float value) => commands.Add(new() { Kind = CommandKind.SetFloat, Id = id, Vector = new(value) });
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, int value) => commands.Add(new() { Kind = CommandKind.SetInt, Id = id, Integer = value });
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Vector4 value) => commands.Add(new() { Kind = CommandKind.SetVector, Id = id, Vector = value });
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Color value) => SetGlobal(id, new Vector4(value.R, value.G, value.B, value.A));
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Matrix4 value) => SetArray(CommandKind.SetMatrices, id, matrices, [value]);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Texture? value) => commands.Add(new() { Kind = CommandKind.SetTexture, Id = id, Reference = value });
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, TargetTexture? value) => SetGlobal(id, (Texture?)value);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Vector4[] value) => SetArray(CommandKind.SetVectors, id, vectors, value);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Matrix4[] value) => SetArray(CommandKind.SetMatrices, id, matrices, value);
    /// <summary>Sets a global texture property to the texture that the target resolves to when the command executes.</summary>
    public void SetGlobal(int id, Target value) => commands.Add(new() { Kind = CommandKind.SetGlobalTarget, Id = id, First = value });

    /// <summary>Enables or disables a keyword for all shaders that declare it.</summary>
    public void SetKeyword(string name, bool on)
    {
        ArgumentNullException.ThrowIfNull(name);
        commands.Add(new() { Kind = on ? CommandKind.EnableKeyword : CommandKind.DisableKeyword, Reference = name });
    }

    /// <summary>Sets the light direction and the bias for shadow caster passes: depth bias in x, normal bias in y.</summary>
    public void SetShadowCaster(VisibleLight light, Vector4 bias) =>
        commands.Add(new() { Kind = CommandKind.SetShadowCaster, Reference = light.Light, Vector = bias });

    private void SetArray<T>(CommandKind kind, int id, List<T> store, ReadOnlySpan<T> elements)
    {
        commands.Add(new() { Kind = kind, Id = id, Elements = store.Count..(store.Count + elements.Length) });
        store.AddRange(elements);
    }
}
