using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Drawing commands that are written down first and run later.</summary>
public sealed class CommandList : IDisposable
{
    /// <summary>A new, empty one; the name shows in graphics tools.</summary>
    public CommandList(string name) => Name = name;

    internal string Name { get; }

    /// <summary>One from the pool.</summary>
    public static CommandList Rent(string name) => new(name);
    /// <summary>Two triangles that cover a whole target.</summary>
    public static Mesh FullScreen => new();
    /// <summary>Gives it back to the pool.</summary>
    public void GiveBack() { }
    /// <summary>Runs the commands; outside of a camera they draw on the screen.</summary>
    public void Execute() { }
    /// <summary>Forgets the commands.</summary>
    public void Clear() { }
    /// <summary>Gives up what it holds.</summary>
    public void Dispose() { }

    /// <summary>Takes a texture from the pool and lets shaders read it under a name.</summary>
    public void RentTarget(int id, in TextureInfo info) { }
    /// <summary>Gives it back to the pool.</summary>
    public void GiveBackTarget(int id) { }
    /// <summary>Draws there from now on.</summary>
    public void SetTarget(Target color, Target depth = default) { }
    /// <summary>Clears the target.</summary>
    public void ClearTarget(ClearParts parts, Color color = default) { }
    /// <summary>Draws only into a part of the target.</summary>
    public void SetViewport(Rect pixels) { }
    /// <summary>Looks from elsewhere.</summary>
    public void SetCamera(Matrix4 view, Matrix4 projection) { }
    /// <summary>Draws into the whole target again.</summary>
    public void DisableScissor() { }
    /// <summary>Copies depth, also into a colour texture.</summary>
    public void CopyDepth(Target source, Target target) { }
    /// <summary>Draws one texture over another.</summary>
    public void Blit(Target source, Target target, Material? material = null, int pass = 0) { }
    /// <summary>Draws a mesh.</summary>
    public void DrawMesh(Mesh mesh, Matrix4 place, Material material, int pass = 0) { }
    /// <summary>Covers the whole target.</summary>
    public void DrawFullScreen(Material material, int pass = 0) { }

    /// <summary>A value for all shaders that get none closer by.</summary>
    public void SetGlobal(int id, float value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, int value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Vector4 value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Color value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Matrix4 value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Texture? value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, TargetTexture? value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Vector4[] value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Matrix4[] value) { }
    /// <inheritdoc cref="SetGlobal(int, float)"/>
    public void SetGlobal(int id, Target value) { }
    /// <summary>Switches a variant of all shaders that know the keyword.</summary>
    public void SetKeyword(string name, bool on) { }
    /// <summary>Tells shaders for which light shadows are drawn, and how far they are moved.</summary>
    public void SetShadowCaster(VisibleLight light, Vector4 bias) { }
    /// <summary>Begins a named group in graphics tools.</summary>
    public void BeginLabel(string label) { }
    /// <summary>Ends it.</summary>
    public void EndLabel(string label) { }
}
