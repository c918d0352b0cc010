using System.Collections.Concurrent;
using System.Globalization;
using System.Text.Unicode;
using Silk.NET.Core.Contexts;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Wraps the OpenGL context and caches its state to skip redundant calls.</summary>
internal sealed class GlDevice
{
    public const uint BoneBinding = 0;

    /// <summary>The texture units available to a draw call. The next unit is reserved for uploads, so that they don't disturb the bindings.</summary>
    public const int MaxTextures = 15;

    private const int MaxLabelBytes = 128;
    private const int EditUnit = MaxTextures;

    // 16 KB of matrices, the uniform block size that every GPU supports. Must match engine.glsl.
    private const int MaxBones = 256;
    private const GetPName NvidiaTotalMemory = (GetPName)0x9048;

    // Finalizers run on their own thread but OpenGL calls must come from the main thread, so deletions are queued.
    private readonly ConcurrentQueue<(Action<GL, uint> Delete, uint Handle)> pendingDeletes = new();
    private readonly Dictionary<(uint Color, uint Depth), uint> framebuffers = [];
    private readonly Dictionary<PixelFormat, bool> renderable = [];
    private readonly (uint Texture, bool Compares)[] units = new (uint, bool)[MaxTextures + 1];
    private readonly uint shadowSampler;
    private readonly bool hasLabels;
    private volatile bool isClosed;
    private int activeUnit;
    private uint program, vertexArray, boneBuffer;
    private PassState? state;
    private bool? isMirrored, isClipping;

    public GlDevice(INativeContext functions)
    {
        Gl = GL.GetApi(functions);
        Name = Gl.GetStringS(StringName.Renderer) ?? "";
        string shaders = Gl.GetStringS(StringName.ShadingLanguageVersion) ?? "";
        if (float.TryParse(shaders.Split(' ')[0], CultureInfo.InvariantCulture, out float version))
            ShaderLevel = (int)MathF.Round(version * 10);
        if (Gl.IsExtensionPresent("GL_NVX_gpu_memory_info"))
            Megabytes = Gl.GetInteger(NvidiaTotalMemory) / 1024;

        hasLabels = Gl.IsExtensionPresent("GL_KHR_debug");
        Gl.FrontFace(FrontFaceDirection.CW);
        Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        Gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        shadowSampler = Gl.GenSampler();
        Gl.SamplerParameter(shadowSampler, SamplerParameterI.MinFilter, (int)TextureMinFilter.Linear);
        Gl.SamplerParameter(shadowSampler, SamplerParameterI.MagFilter, (int)TextureMagFilter.Linear);
        Gl.SamplerParameter(shadowSampler, SamplerParameterI.WrapS, (int)TextureWrapMode.ClampToEdge);
        Gl.SamplerParameter(shadowSampler, SamplerParameterI.WrapT, (int)TextureWrapMode.ClampToEdge);
        Gl.SamplerParameter(shadowSampler, SamplerParameterI.CompareMode, (int)TextureCompareMode.CompareRefToTexture);
        Gl.SamplerParameter(shadowSampler, SamplerParameterI.CompareFunc, (int)DepthFunction.Lequal);
    }

    public GL Gl { get; }
    public string Name { get; }
    public int Megabytes { get; }
    public int ShaderLevel { get; }

    /// <summary>Draw calls since the frame began.</summary>
    public int DrawCalls { get; set; }

    /// <summary>Whether the GPU supports a format as a render target. Probed once per format.</summary>
    public bool IsRenderable(PixelFormat format)
    {
        if (renderable.TryGetValue(format, out bool can))
            return can;
        while (Gl.GetError() != GLEnum.NoError) { }
        var probe = new GlTexture(this, 4, 4, format, mipmaps: false, isAlphaOnly: false);
        can = Gl.GetError() == GLEnum.NoError;
        if (can)
        {
            uint before = BindAlone(probe);
            can = Gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer) == GLEnum.FramebufferComplete;
            Gl.BindFramebuffer(FramebufferTarget.Framebuffer, before);
        }

        probe.Dispose();
        return renderable[format] = can;
    }

    /// <summary>Begins a named debug group, which graphics debuggers show.</summary>
    public unsafe void BeginLabel(string label)
    {
        if (!hasLabels)
            return;
        // Encoded here because the binding's string overload allocates. Longer labels are cut.
        byte* text = stackalloc byte[MaxLabelBytes];
        Utf8.FromUtf16(label, new(text, MaxLabelBytes), out _, out int length);
        Gl.PushDebugGroup(DebugSource.DebugSourceApplication, 0, (uint)length, text);
    }

    public void EndLabel()
    {
        if (hasLabels)
            Gl.PopDebugGroup();
    }

    /// <summary>Binds the framebuffer with these attachments, creating it on first use. The viewport is not changed.</summary>
    public void Bind(GlTexture? color, GlTexture? depth)
    {
        // In a shadow map, what lies before the near plane is drawn on it.
        SetEnabled(EnableCap.DepthClamp, color == null);
        var key = (color?.Handle ?? 0, depth?.Handle ?? 0);
        if (framebuffers.TryGetValue(key, out uint cached))
        {
            Gl.BindFramebuffer(FramebufferTarget.Framebuffer, cached);
            return;
        }

        uint framebuffer = framebuffers[key] = Gl.GenFramebuffer();
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        if (color != null)
            Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, color.Handle, 0);
        if (depth != null)
            Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, depth.Handle, 0);
        GLEnum buffer = color != null ? GLEnum.ColorAttachment0 : GLEnum.None;
        Gl.DrawBuffer(buffer);
        Gl.ReadBuffer(buffer);
    }

    public void SetViewport(IntRect area) => Gl.Viewport(area.X, area.Y, (uint)area.Width, (uint)area.Height);

    /// <summary>Clears the whole bound render target; a null colour leaves the colour buffer alone.</summary>
    public void Clear(Color? color, bool depth)
    {
        // Clearing obeys the write masks, so they are overridden below and the cached state becomes invalid.
        state = null;
        ClearBufferMask parts = 0;
        if (color is { } c)
        {
            Gl.ColorMask(red: true, green: true, blue: true, alpha: true);
            Gl.ClearColor(c.R, c.G, c.B, c.A);
            parts |= ClearBufferMask.ColorBufferBit;
        }

        if (depth)
        {
            Gl.DepthMask(true);
            parts |= ClearBufferMask.DepthBufferBit;
        }

        Gl.Clear(parts);
    }

    /// <summary>Clears a texture to transparent, or to the far plane. The bound render target stays bound.</summary>
    public void Clear(GlTexture texture)
    {
        uint before = BindAlone(texture);
        Clear(texture.IsDepth ? null : default(Color), texture.IsDepth);
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, before);
    }

    /// <summary>Blits a texture to the window's back buffer, scaled to fit.</summary>
    public void Present(GlTexture texture, Int2 window)
    {
        Bind(texture, null);
        Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, 0);
        BlitFramebufferFilter filter = texture.Width == window.X && texture.Height == window.Y ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear;
        Gl.BlitFramebuffer(0, 0, texture.Width, texture.Height, 0, 0, window.X, window.Y, ClearBufferMask.ColorBufferBit, filter);
    }

    public void Use(uint program)
    {
        if (this.program == program)
            return;
        this.program = program;
        Gl.UseProgram(program);
    }

    public void UseVertexArray(uint array)
    {
        if (vertexArray == array)
            return;
        vertexArray = array;
        Gl.BindVertexArray(array);
    }

    /// <summary>Binds a texture to the reserved unit for uploads, readbacks and parameter changes.</summary>
    public void BindForEdit(GlTexture texture)
    {
        UseTexture(EditUnit, texture);
        Activate(EditUnit);
    }

    /// <summary>Binds a texture to a unit for sampling, optionally with the depth comparison sampler.</summary>
    public void UseTexture(int unit, GlTexture texture, bool compares = false)
    {
        if (units[unit] == (texture.Handle, compares))
            return;
        Activate(unit);
        if (units[unit].Compares != compares)
            Gl.BindSampler((uint)unit, compares ? shadowSampler : 0);
        Gl.BindTexture(TextureTarget.Texture2D, texture.Handle);
        units[unit] = (texture.Handle, compares);
    }

    /// <summary>Applies a pass's blend, depth and cull state. A mirrored transform flips the winding order.</summary>
    public void Use(in PassState wanted, bool mirrored, bool clipping)
    {
        if (isMirrored != mirrored)
        {
            isMirrored = mirrored;
            Gl.FrontFace(mirrored ? FrontFaceDirection.Ccw : FrontFaceDirection.CW);
        }

        if (isClipping != clipping)
        {
            isClipping = clipping;
            for (int i = 0; i < 4; i++)
                SetEnabled(EnableCap.ClipDistance0 + i, clipping);
        }

        if (state == wanted)
            return;
        state = wanted;
        Gl.ColorMask(wanted.WritesColor, wanted.WritesColor, wanted.WritesColor, wanted.WritesColor);
        Gl.DepthMask(wanted.WritesDepth);
        SetEnabled(EnableCap.DepthTest, wanted.Depth != DepthTest.Always || wanted.WritesDepth);
        Gl.DepthFunc(wanted.Depth switch
        {
            DepthTest.Less => DepthFunction.Less,
            DepthTest.Equal => DepthFunction.Equal,
            DepthTest.Greater => DepthFunction.Greater,
            DepthTest.Always => DepthFunction.Always,
            _ => DepthFunction.Lequal,
        });
        SetEnabled(EnableCap.CullFace, wanted.Cull != Cull.Off);
        if (wanted.Cull != Cull.Off)
            Gl.CullFace(wanted.Cull == Cull.Front ? TriangleFace.Front : TriangleFace.Back);
        SetEnabled(EnableCap.Blend, wanted.Blend != Blend.Off);
        BlendingFactor from = wanted.Blend switch
        {
            Blend.Premultiplied => BlendingFactor.One,
            Blend.Multiply => BlendingFactor.DstColor,
            _ => BlendingFactor.SrcAlpha,
        };
        BlendingFactor to = wanted.Blend switch
        {
            Blend.Add => BlendingFactor.One,
            Blend.Multiply => BlendingFactor.Zero,
            _ => BlendingFactor.OneMinusSrcAlpha,
        };
        // Alpha always accumulates as coverage, whatever the colour blend mode is.
        Gl.BlendFuncSeparate(from, to, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
    }

    /// <summary>Uploads the bone matrices for the following draw calls.</summary>
    public unsafe void SetBones(ReadOnlySpan<Matrix4> bones)
    {
        bones = bones[..Math.Min(bones.Length, MaxBones)];
        if (boneBuffer == 0)
            boneBuffer = Gl.GenBuffer();
        Gl.BindBufferBase(BufferTargetARB.UniformBuffer, BoneBinding, boneBuffer);
        Gl.BufferData(BufferTargetARB.UniformBuffer, (nuint)(MaxBones * sizeof(Matrix4)), null, BufferUsageARB.StreamDraw);
        Gl.BufferSubData(BufferTargetARB.UniformBuffer, 0, bones);
    }

    /// <summary>Draws an index range with the current program and state, instanced when there are instances or several copies.</summary>
    public unsafe void Draw(Geometry geometry, int firstIndex, int indexCount, InstanceBuffer? instances, in Instance common, int copies)
    {
        geometry.Bind(this, instances, common);
        PrimitiveType kind = geometry.IsLines ? PrimitiveType.Lines : PrimitiveType.Triangles;
        void* start = (void*)(firstIndex * sizeof(int));
        DrawCalls++;
        if (instances == null)
        {
            if (copies > 1)
                Gl.DrawElementsInstanced(kind, (uint)indexCount, DrawElementsType.UnsignedInt, start, (uint)copies);
            else
                Gl.DrawElements(kind, (uint)indexCount, DrawElementsType.UnsignedInt, start);
            return;
        }

        Gl.DrawElementsInstanced(kind, (uint)indexCount, DrawElementsType.UnsignedInt, start, (uint)instances.Count);
        // The instance buffer may be deleted before this geometry is drawn again.
        for (uint index = (uint)VertexAttribute.Place; index <= (uint)VertexAttribute.Instance1; index++)
            Gl.DisableVertexAttribArray(index);
    }

    /// <summary>Queues an OpenGL object for deletion at the start of the next frame. Thread-safe.</summary>
    public void QueueDelete(Action<GL, uint> delete, uint handle)
    {
        if (handle != 0 && !isClosed)
            pendingDeletes.Enqueue((delete, handle));
    }

    /// <summary>Queues a texture for deletion, along with the framebuffers that it is attached to. Thread-safe.</summary>
    public void QueueDeleteTexture(uint handle) => QueueDelete(deleteTexture ??= (gl, handle) =>
    {
        foreach (var (key, framebuffer) in framebuffers)
        {
            if (key.Color != handle && key.Depth != handle)
                continue;
            gl.DeleteFramebuffer(framebuffer);
            framebuffers.Remove(key);
        }

        for (int i = 0; i < units.Length; i++)
        {
            if (units[i].Texture == handle)
                units[i].Texture = 0;
        }

        gl.DeleteTexture(handle);
    }, handle);

    private Action<GL, uint>? deleteTexture;

    public void DeleteQueued()
    {
        while (pendingDeletes.TryDequeue(out var item))
            item.Delete(Gl, item.Handle);
        // OpenGL reuses the handles of deleted objects, so the cached bindings can't be trusted.
        program = vertexArray = 0;
    }

    /// <summary>Stops queueing deletions: the context is about to be destroyed with all its objects.</summary>
    public void Close()
    {
        isClosed = true;
        pendingDeletes.Clear();
    }

    /// <summary>Binds a texture as the only attachment and returns the framebuffer that was bound before.</summary>
    private uint BindAlone(GlTexture texture)
    {
        uint before = (uint)Gl.GetInteger(GetPName.DrawFramebufferBinding);
        Bind(texture.IsDepth ? null : texture, texture.IsDepth ? texture : null);
        return before;
    }

    private void Activate(int unit)
    {
        if (activeUnit == unit)
            return;
        activeUnit = unit;
        Gl.ActiveTexture(TextureUnit.Texture0 + unit);
    }

    private void SetEnabled(EnableCap capability, bool on)
    {
        if (on)
            Gl.Enable(capability);
        else
            Gl.Disable(capability);
    }
}
