using System.Runtime.CompilerServices;
using Engine.Application;
using Engine.Scene;

namespace Engine.Graphics;

/// <summary>Issues draw calls: tracks the current render target and camera, and resolves the shader properties of each call.</summary>
internal sealed class DrawContext(GraphicsState graphics, GlDevice device, Clocks clocks)
{
    private static readonly int view = Shader.Property("_View"), projection = Shader.Property("_Projection"),
        cameraPosition = Shader.Property("_CameraPosition"), time = Shader.Property("_Time"), source = Shader.Property("_SourceTex"),
        viewport = Shader.Property("_Viewport"), leastAlpha = Shader.Property("_LeastAlpha");

    private bool isCameraMirrored;

    public GlDevice Device => device;

    /// <summary>The current render target, viewport and camera.</summary>
    public RenderTargetState State { get; private set; }

    private bool HasTarget => State.Color is not null || State.Depth is not null;

    public void SetState(in RenderTargetState state)
    {
        SetTarget(state.Color, state.Depth);
        SetViewport(state.Viewport);
        SetCamera(state.View, state.Projection, state.Position);
    }

    /// <summary>
    /// Binds a render target and resets the viewport to cover it. A depth texture passed as the colour becomes the depth attachment.
    /// With a missing or destroyed target, nothing is drawn or cleared until the next call.
    /// </summary>
    public void SetTarget(TargetTexture? color, TargetTexture? depth)
    {
        if (color is { IsDepth: true })
            (color, depth) = (null, color);
        if (color is { IsRemoved: true } || depth is { IsRemoved: true })
            (color, depth) = (null, null);
        State = State with { Color = color, Depth = depth };
        if ((color ?? depth) is not { } any)
            return;
        device.Bind(color?.GetGpuTextureForDrawing(device), depth?.GetGpuTextureForDrawing(device));
        SetViewport(new(0, 0, any.Width, any.Height));
    }

    /// <summary>Clears the whole render target; a null colour leaves the colour buffer alone.</summary>
    public void Clear(Color? color, bool depth)
    {
        if (HasTarget && (color != null || depth))
            device.Clear(color, depth);
    }

    public void SetViewport(IntRect area)
    {
        State = State with { Viewport = area };
        device.SetViewport(area);
        graphics.Globals.Set(viewport, new Vector4(area.X, area.Y, area.Width, area.Height));
    }

    public void SetCamera(in Matrix4 view, in Matrix4 projection, Vector3 position)
    {
        State = State with { View = view, Projection = projection, Position = position };
        // A reflected view, as for a water surface, reverses the winding order of everything.
        Matrix4 worldToClip = projection * view;
        isCameraMirrored = worldToClip.Columns.GetDeterminant() < 0;
        graphics.Globals.Set(DrawContext.view, view);
        graphics.Globals.Set(DrawContext.projection, projection);
        graphics.Globals.Set(cameraPosition, new Vector4(position, 1));
        graphics.Globals.Set(time, (float)clocks.Now);
    }

    /// <summary>Draws an index range with one pass of a material, optionally instanced.</summary>
    public void Draw(Geometry geometry, int firstIndex, int indexCount, Material material, ShaderPass pass, in DrawValues values,
        InstanceBuffer? instances = null)
    {
        if (!HasTarget)
            return;
        ProgramKind kind = instances != null ? ProgramKind.Instanced : values.Bones.Length > 0 ? ProgramKind.Skinned : ProgramKind.Plain;
        ulong variant = material.Variant(graphics.Keywords) | (values.Overridden is { } overridden ? material.VariantOf(overridden) : 0);
        if (pass.Program(device, variant, kind) is not { } program)
            return;
        PassState state = material.StateOf(pass);
        graphics.Globals.Set(leastAlpha, state.Blend == Blend.Off ? 1f : 0f);
        program.Use(this, material, values);
        if (kind == ProgramKind.Skinned)
            device.SetBones(values.Bones.Span);
        bool isMirrored = IsMirrored(kind == ProgramKind.Skinned ? values.Bones.Span[0] : values.Matrix) != isCameraMirrored;
        device.Use(state, isMirrored, values.Clip != DrawValues.Unclipped);
        Instance common = instances is { HasValues: false } ? InstanceOf(material, values) : default;
        device.Draw(geometry, firstIndex, indexCount, instances, common, pass.Copies);
    }

    /// <summary>Looks a property up in the block, the material, the globals, the shader's defaults and the overridden material. May be a null ref.</summary>
    public ref PropertyValue FindProperty(int id, Material material, PropertyBlock? block, Material? overridden = null)
    {
        if (block != null)
        {
            ref PropertyValue own = ref block.Values.Find(id);
            if (!Unsafe.IsNullRef(ref own))
                return ref own;
        }

        ref PropertyValue value = ref material.Values.Find(id);
        if (Unsafe.IsNullRef(ref value))
            value = ref graphics.Globals.Find(id);
        if (Unsafe.IsNullRef(ref value))
            value = ref material.Shader.Defaults.Find(id);
        if (Unsafe.IsNullRef(ref value) && overridden is not null)
            value = ref FindProperty(id, overridden, block: null);
        return ref value;
    }

    /// <summary>Builds the instance data for a draw: its matrix and the values of the shader's per-instance properties.</summary>
    public Instance InstanceOf(Material material, in DrawValues values)
    {
        var instance = new Instance { Matrix = values.Matrix };
        foreach (InstanceProperty property in material.Shader.PerInstance)
        {
            ref PropertyValue value = ref FindProperty(property.Id, material, values.Block);
            if (!Unsafe.IsNullRef(ref value))
                instance.Set(property, value.Vector);
        }

        return instance;
    }

    /// <summary>Draws a texture over a whole render target without a depth buffer, then restores the previous target and camera.</summary>
    public void Blit(Texture texture, TargetTexture target, Material? material, int pass)
    {
        material = material.OrNull() ?? graphics.MaterialOf("Hidden/Copy");
        PassOf(material, pass);
        RenderTargetState before = State;
        SetTarget(target, null);
        graphics.Globals.Set(source, texture);
        DrawFullScreen(material, pass);
        graphics.Globals.Set(source, (Texture?)null);
        SetState(before);
    }

    /// <summary>Covers the target with one pass of a material.</summary>
    public void DrawFullScreen(Material material, int pass)
    {
        RenderTargetState before = State;
        SetCamera(Matrix4.Identity, Matrix4.Identity, default);
        DrawMesh(graphics.FullScreen, Matrix4.Identity, material, pass);
        SetCamera(before.View, before.Projection, before.Position);
    }

    public void DrawMesh(Mesh mesh, in Matrix4 matrix, Material material, int pass)
    {
        ShaderPass drawn = PassOf(material, pass);
        if (mesh.Geometry is { } geometry)
            Draw(geometry, 0, mesh.Triangles.Length, material, drawn, new() { Matrix = matrix });
    }

    /// <summary>Looks a texture up in the same order as <see cref="FindProperty"/>, skipping destroyed ones.</summary>
    public Texture? FindTexture(int id, Material material, PropertyBlock? block, Material? overridden = null) =>
        block?.Values.GetTexture(id) ?? material.Values.GetTexture(id) ?? graphics.Globals.GetTexture(id) ?? material.Shader.Defaults.GetTexture(id)
        ?? (overridden is null ? null : FindTexture(id, overridden, block: null));

    /// <summary>Binds a texture for sampling. A missing texture reads as white, a missing shadow map as unshadowed.</summary>
    public void UseTexture(int unit, bool compares, Texture? texture)
    {
        if (texture == null || compares && !GlFormat.Of(texture.Format).IsDepth)
            texture = graphics.SolidTexture(compares ? "far" : "white");
        device.UseTexture(unit, texture.GetGpuTexture(device), compares);
    }

    public double SecondsSince(double time) => clocks.Now - time;

    /// <summary>Drops the references to the render targets at the end of a frame.</summary>
    public void EndFrame() => State = default;

    public static bool IsMirrored(in Matrix4 matrix)
    {
        Vector3 x = new(matrix[0, 0], matrix[1, 0], matrix[2, 0]);
        Vector3 y = new(matrix[0, 1], matrix[1, 1], matrix[2, 1]);
        Vector3 z = new(matrix[0, 2], matrix[1, 2], matrix[2, 2]);
        return Vector3.Dot(Vector3.Cross(x, y), z) < 0;
    }

    private static ShaderPass PassOf(Material material, int pass)
    {
        ShaderPass[] passes = material.Shader.Passes;
        return (uint)pass < (uint)passes.Length ? passes[pass]
            : throw new ArgumentOutOfRangeException(nameof(pass), pass, $"The shader \"{material.Shader.Name}\" has {passes.Length} passes.");
    }
}
