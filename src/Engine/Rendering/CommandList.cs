using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Drawing commands that are written down first and run later.</summary>
public sealed class CommandList : IDisposable
{
    private readonly List<Command> commands = [];
    private readonly List<Vector4> vectors = [];
    private readonly List<Matrix4> matrices = [];

    /// <summary>A new, empty one; the name shows in graphics tools.</summary>
    public CommandList(string name) => Name = name;

    internal string Name { get; set; }

    internal bool IsFree { get; set; }

    internal ReadOnlySpan<Command> Commands => CollectionsMarshal.AsSpan(commands);

    /// <summary>The elements of all recorded arrays; a command holds its range.</summary>
    internal ReadOnlySpan<Vector4> Vectors => CollectionsMarshal.AsSpan(vectors);
    internal ReadOnlySpan<Matrix4> Matrices => CollectionsMarshal.AsSpan(matrices);

    /// <summary>One from the pool.</summary>
    public static CommandList Rent(string name) => Module<CommandRunner>.Current.Rent(name);

    /// <summary>Two triangles that cover a whole target.</summary>
    public static Mesh FullScreen => Module<GraphicsState>.Current.FullScreen;

    /// <summary>Gives it back to the pool, empty.</summary>
    public void GiveBack()
    {
        Clear();
        Module<CommandRunner>.Current.GiveBack(this);
    }

    /// <summary>Runs the commands, which stay; outside of a camera they draw on the screen.</summary>
    public void Execute() => Module<CommandRunner>.Current.Run(this);

    /// <summary>Runs the commands and forgets them.</summary>
    public void Flush()
    {
        Execute();
        Clear();
    }

    /// <summary>Forgets the commands.</summary>
    public void Clear()
    {
        commands.Clear();
        vectors.Clear();
        matrices.Clear();
    }

    /// <summary>Forgets the commands.</summary>
    public void Dispose() => Clear();

    /// <summary>Takes a texture from the pool and lets shaders read it under a name.</summary>
    public void RentTarget(int id, in TextureInfo info) => commands.Add(new() { Kind = CommandKind.RentTarget, Id = id, Info = info });

    /// <summary>Gives it back to the pool.</summary>
    public void GiveBackTarget(int id) => commands.Add(new() { Kind = CommandKind.GiveBackTarget, Id = id });

    /// <summary>Draws there from now on, all over it.</summary>
    public void SetTarget(Target color, Target depth = default) => commands.Add(new() { Kind = CommandKind.SetTarget, First = color, Second = depth });

    /// <summary>Clears the target.</summary>
    public void ClearTarget(ClearParts parts, Color color = default) => commands.Add(new() { Kind = CommandKind.ClearTarget, Parts = parts, Vector = new(color.R, color.G, color.B, color.A) });

    /// <summary>Draws only into a part of the target.</summary>
    public void SetViewport(Rect pixels) => commands.Add(new() { Kind = CommandKind.SetViewport, Vector = new(pixels.X, pixels.Y, pixels.Width, pixels.Height) });

    /// <summary>Looks from elsewhere.</summary>
    public void SetCamera(Matrix4 view, Matrix4 projection) => commands.Add(new() { Kind = CommandKind.SetCamera, Place = view, Projection = projection });

    /// <summary>Draws into the whole viewport again. Nothing here limits it further, so there is nothing to undo.</summary>
    public void DisableScissor() { }

    /// <summary>Copies depth, also into a colour texture.</summary>
    public void CopyDepth(Target source, Target target) => commands.Add(new() { Kind = CommandKind.CopyDepth, First = source, Second = target });

    /// <summary>Draws one texture over another; then all goes on where it was before.</summary>
    public void Blit(Target source, Target target, Material? material = null, int pass = 0) =>
        commands.Add(new() { Kind = CommandKind.Blit, First = source, Second = target, Material = material, Id = pass });

    /// <summary>Like <see cref="Blit"/> without a material, but takes the nearest texel instead of filtering.</summary>
    public void BlitUnfiltered(Target source, Target target) => Blit(source, target, Module<GraphicsState>.Current.MaterialOf("Hidden/Copy"), pass: 1);

    /// <summary>Draws a mesh.</summary>
    public void DrawMesh(Mesh mesh, Matrix4 place, Material material, int pass = 0)
    {
        ArgumentNullException.ThrowIfNull(mesh);
        ArgumentNullException.ThrowIfNull(material);
        commands.Add(new() { Kind = CommandKind.DrawMesh, Mesh = mesh, Place = place, Material = material, Id = pass });
    }

    /// <summary>Covers the whole target.</summary>
    public void DrawFullScreen(Material material, int pass = 0)
    {
        ArgumentNullException.ThrowIfNull(material);
        commands.Add(new() { Kind = CommandKind.DrawFullScreen, Material = material, Id = pass });
    }

    /// <summary>A value for all shaders that get none closer by.</summary>
    public void SetGlobal(int id, float value) => commands.Add(new() { Kind = CommandKind.SetFloat, Id = id, Vector = new(value) });
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, int value) => commands.Add(new() { Kind = CommandKind.SetInt, Id = id, Whole = value });
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Vector4 value) => commands.Add(new() { Kind = CommandKind.SetVector, Id = id, Vector = value });
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Color value) => SetGlobal(id, new Vector4(value.R, value.G, value.B, value.A));
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Matrix4 value) => SetArray(CommandKind.SetMatrices, id, matrices, [value]);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Texture? value) => commands.Add(new() { Kind = CommandKind.SetTexture, Id = id, About = value });
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, TargetTexture? value) => SetGlobal(id, (Texture?)value);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Vector4[] value) => SetArray(CommandKind.SetVectors, id, vectors, value);
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Matrix4[] value) => SetArray(CommandKind.SetMatrices, id, matrices, value);
    /// <summary>The texture that a target stands for when the command runs.</summary>
    public void SetGlobal(int id, Target value) => commands.Add(new() { Kind = CommandKind.SetGlobalTarget, Id = id, First = value });

    /// <summary>Switches a variant of all shaders that know the keyword.</summary>
    public void SetKeyword(string name, bool on)
    {
        ArgumentNullException.ThrowIfNull(name);
        commands.Add(new() { Kind = on ? CommandKind.SwitchOn : CommandKind.SwitchOff, About = name });
    }

    /// <summary>Tells shaders for which light shadows are drawn, and how far they are moved: along the light, then along the surface.</summary>
    public void SetShadowCaster(VisibleLight light, Vector4 bias) => commands.Add(new() { Kind = CommandKind.SetShadowCaster, About = light.Light, Vector = bias });

    /// <summary>Begins a named group in graphics tools.</summary>
    public void BeginLabel(string label) => commands.Add(new() { Kind = CommandKind.BeginLabel, About = label });

    /// <summary>Ends it.</summary>
    public void EndLabel(string label) => commands.Add(new() { Kind = CommandKind.EndLabel, About = label });

    private void SetArray<T>(CommandKind kind, int id, List<T> store, ReadOnlySpan<T> elements)
    {
        commands.Add(new() { Kind = kind, Id = id, Elements = store.Count..(store.Count + elements.Length) });
        store.AddRange(elements);
    }
}
