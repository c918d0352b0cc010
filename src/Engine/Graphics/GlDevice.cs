using System.Collections.Concurrent;
using System.Globalization;
using System.Text.Unicode;
using Silk.NET.Core.Contexts;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The OpenGL context and its present state: calls that would change nothing are left out.</summary>
internal sealed class GlDevice
{
    public const uint BoneBinding = 0;

    /// <summary>What one draw call can read; the place after them is for writing, so that theirs stay as they are.</summary>
    public const int MaxTextures = 15;

    private const int MaxLabelBytes = 128;
    private const int WorkUnit = MaxTextures;

    // As many as every card has room for; the shaders know the number too.
    private const int MaxBones = 256;
    private const GetPName NvidiaTotalMemory = (GetPName)0x9048;

    // Finalisers run on their own thread; OpenGL is for the main thread only.
    private readonly ConcurrentQueue<(Action<GL, uint> Delete, uint Handle)> dropped = new();
    private readonly Dictionary<(uint Color, uint Depth), uint> framebuffers = [];
    private readonly Dictionary<PixelFormat, bool> drawable = [];
    private readonly (uint Texture, bool Compares)[] units = new (uint, bool)[MaxTextures + 1];
    private readonly Stack<bool> labels = [];
    private readonly uint comparing;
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
        comparing = Gl.GenSampler();
        Gl.SamplerParameter(comparing, SamplerParameterI.MinFilter, (int)TextureMinFilter.Linear);
        Gl.SamplerParameter(comparing, SamplerParameterI.MagFilter, (int)TextureMagFilter.Linear);
        Gl.SamplerParameter(comparing, SamplerParameterI.WrapS, (int)TextureWrapMode.ClampToEdge);
        Gl.SamplerParameter(comparing, SamplerParameterI.WrapT, (int)TextureWrapMode.ClampToEdge);
        Gl.SamplerParameter(comparing, SamplerParameterI.CompareMode, (int)TextureCompareMode.CompareRefToTexture);
        Gl.SamplerParameter(comparing, SamplerParameterI.CompareFunc, (int)DepthFunction.Lequal);
    }

    public GL Gl { get; }
    public string Name { get; }
    public int Megabytes { get; }
    public int ShaderLevel { get; }

    /// <summary>Draw calls since the frame began.</summary>
    public int DrawCalls { get; set; }

    /// <summary>Whether textures of a format can be made and drawn into.</summary>
    public bool CanDrawInto(PixelFormat format)
    {
        if (drawable.TryGetValue(format, out bool can))
            return can;
        while (Gl.GetError() != GLEnum.NoError) { }
        var probe = new GlTexture(this, 4, 4, format, mipmaps: false, isOpacity: false);
        can = Gl.GetError() == GLEnum.NoError;
        if (can)
        {
            uint before = BindAlone(probe);
            can = Gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer) == GLEnum.FramebufferComplete;
            Gl.BindFramebuffer(FramebufferTarget.Framebuffer, before);
        }

        probe.Dispose();
        return drawable[format] = can;
    }

    /// <summary>Begins a named group that graphics tools show.</summary>
    public unsafe void BeginLabel(string label)
    {
        bool isShown = hasLabels && label.Length > 0;
        labels.Push(isShown);
        if (!isShown)
            return;
        // Encoded here because the binding's string overload allocates. Longer labels are cut.
        byte* text = stackalloc byte[MaxLabelBytes];
        Utf8.FromUtf16(label, new(text, MaxLabelBytes), out _, out int length);
        Gl.PushDebugGroup(DebugSource.DebugSourceApplication, 0, (uint)length, text);
    }

    public void EndLabel()
    {
        if (labels.TryPop(out bool isShown) && isShown)
            Gl.PopDebugGroup();
    }

    /// <summary>Draws into these from now on, as far as a viewport allows.</summary>
    public void Bind(GlTexture? color, GlTexture? depth)
    {
        var key = (color?.Handle ?? 0, depth?.Handle ?? 0);
        if (framebuffers.TryGetValue(key, out uint known))
        {
            Gl.BindFramebuffer(FramebufferTarget.Framebuffer, known);
            return;
        }

        uint made = framebuffers[key] = Gl.GenFramebuffer();
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, made);
        if (color != null)
            Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, color.Handle, 0);
        if (depth != null)
            Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, depth.Handle, 0);
        GLEnum buffer = color != null ? GLEnum.ColorAttachment0 : GLEnum.None;
        Gl.DrawBuffer(buffer);
        Gl.ReadBuffer(buffer);
    }

    public void SetViewport(IntRect area) => Gl.Viewport(area.X, area.Y, (uint)area.Width, (uint)area.Height);

    /// <summary>Fills the whole target.</summary>
    public void Clear(Color? color, bool depth)
    {
        // Masks hold for clearing too.
        state = null;
        ClearBufferMask parts = 0;
        if (color is { } c)
        {
            Gl.ColorMask(true, true, true, true);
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

    /// <summary>Copies a picture into the window.</summary>
    public void Present(GlTexture picture, Int2 window)
    {
        Bind(picture, null);
        Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, 0);
        BlitFramebufferFilter filter = picture.Width == window.X && picture.Height == window.Y ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear;
        Gl.BlitFramebuffer(0, 0, picture.Width, picture.Height, 0, 0, window.X, window.Y, ClearBufferMask.ColorBufferBit, filter);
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

    /// <summary>The calls that write, read and set up textures go to this one.</summary>
    public void WorkOn(GlTexture texture)
    {
        UseTexture(WorkUnit, texture);
        Activate(WorkUnit);
    }

    /// <summary>Lets shaders read it.</summary>
    public void UseTexture(int unit, GlTexture texture, bool compares = false)
    {
        if (units[unit] == (texture.Handle, compares))
            return;
        Activate(unit);
        if (units[unit].Compares != compares)
            Gl.BindSampler((uint)unit, compares ? comparing : 0);
        Gl.BindTexture(TextureTarget.Texture2D, texture.Handle);
        units[unit] = (texture.Handle, compares);
    }

    /// <summary>Sets how the next surfaces meet what is there; a mirrored place turns their corners the other way round.</summary>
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
                Switch(EnableCap.ClipDistance0 + i, clipping);
        }

        if (state == wanted)
            return;
        state = wanted;
        Gl.ColorMask(wanted.WritesColor, wanted.WritesColor, wanted.WritesColor, wanted.WritesColor);
        Gl.DepthMask(wanted.WritesDepth);
        Switch(EnableCap.DepthTest, wanted.Depth != DepthTest.Always || wanted.WritesDepth);
        Gl.DepthFunc(wanted.Depth switch
        {
            DepthTest.Less => DepthFunction.Less,
            DepthTest.Equal => DepthFunction.Equal,
            DepthTest.Greater => DepthFunction.Greater,
            DepthTest.Always => DepthFunction.Always,
            _ => DepthFunction.Lequal,
        });
        Switch(EnableCap.CullFace, wanted.Cull != Cull.Off);
        if (wanted.Cull != Cull.Off)
            Gl.CullFace(wanted.Cull == Cull.Front ? TriangleFace.Front : TriangleFace.Back);
        Switch(EnableCap.Blend, wanted.Blend != Blend.Off);
        // The picture's own opacity grows with what covers it, whatever the colours do.
        BlendingFactor from = wanted.Blend is Blend.Premultiplied ? BlendingFactor.One : wanted.Blend is Blend.Multiply ? BlendingFactor.DstColor : BlendingFactor.SrcAlpha;
        BlendingFactor to = wanted.Blend is Blend.Add ? BlendingFactor.One : wanted.Blend is Blend.Multiply ? BlendingFactor.Zero : BlendingFactor.OneMinusSrcAlpha;
        Gl.BlendFuncSeparate(from, to, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
    }

    /// <summary>Gives the next draw calls their bones.</summary>
    public unsafe void SetBones(ReadOnlySpan<Matrix4> bones)
    {
        bones = bones[..Math.Min(bones.Length, MaxBones)];
        if (boneBuffer == 0)
            boneBuffer = Gl.GenBuffer();
        Gl.BindBufferBase(BufferTargetARB.UniformBuffer, BoneBinding, boneBuffer);
        Gl.BufferData(BufferTargetARB.UniformBuffer, (nuint)(MaxBones * sizeof(Matrix4)), null, BufferUsageARB.StreamDraw);
        Gl.BufferSubData(BufferTargetARB.UniformBuffer, 0, bones);
    }

    /// <summary>Draws a part of the geometry with all that was set before, once or for each instance.</summary>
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
        // The buffer may be gone when the geometry is drawn the next time.
        for (uint index = (uint)VertexAttribute.Place; index <= (uint)VertexAttribute.Instance1; index++)
            Gl.DisableVertexAttribArray(index);
    }

    /// <summary>Deletes something in the next frame; from any thread.</summary>
    public void Drop(Action<GL, uint> delete, uint handle)
    {
        if (handle != 0 && !isClosed)
            dropped.Enqueue((delete, handle));
    }

    /// <summary>Deletes a texture, and what was made to draw into it.</summary>
    public void DropTexture(uint handle) => Drop(deleteTexture ??= (gl, handle) =>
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

    public void DeleteDropped()
    {
        while (dropped.TryDequeue(out var item))
            item.Delete(Gl, item.Handle);
        // The deleted one may have been in use; its number comes again.
        program = vertexArray = 0;
    }

    /// <summary>The context goes, and everything in it.</summary>
    public void Close()
    {
        isClosed = true;
        dropped.Clear();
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

    private void Switch(EnableCap what, bool on)
    {
        if (on)
            Gl.Enable(what);
        else
            Gl.Disable(what);
    }
}
