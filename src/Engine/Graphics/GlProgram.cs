/*
 * Builds a GL program from vertex and fragment text and feeds its uniforms before a draw. The
 * constructor compiles, links, makes the program current and lists its active uniforms, giving
 * samplers their texture units once. Use then walks that list and picks a source for each entry:
 * the draw's own values, a texture, or a property looked up through the DrawContext. Entries
 * remember values they uploaded, which works because GL keeps uniform values in the program object
 * between uses. Uniform uploads reach the current program, so it must be bound first.
 */
using System.Runtime.CompilerServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A linked OpenGL program for one variant of a shader pass, with a cache of its uniform values.</summary>
internal sealed unsafe class GlProgram : IDisposable
{
    /// <summary>
    /// Resolved once, so that Use compares integers, not names. Use fills these three itself
    /// instead of asking FindProperty.
    /// </summary>
    private static readonly int modelMatrixId = Shader.Property("_Place"), clipId = Shader.Property("_Clip"), sinceShaderId = Shader.Property("_SinceShader");

    private readonly GlDevice device;
    private readonly Uniform[] uniforms;
    private uint handle;

    /// <summary>Compiles and links the program. Throws <see cref="InvalidDataException"/> with the driver's log when that fails.</summary>
    public GlProgram(GlDevice device, string vertex, string fragment)
    {
        this.device = device;
        GL gl = device.Gl;
        // The vertex shader needs no cleanup if it fails here, since Compile deletes its own
        // failures. The fragment handle starts at 0, which GL ignores on deletion, so the finally
        // block also works when the second compilation throws.
        uint vertexShader = Compile(gl, ShaderType.VertexShader, vertex), fragmentShader = 0;
        try
        {
            fragmentShader = Compile(gl, ShaderType.FragmentShader, fragment);
            handle = gl.CreateProgram();
            gl.AttachShader(handle, vertexShader);
            gl.AttachShader(handle, fragmentShader);
            // Attribute locations take effect at linking, so they must be bound before
            // LinkProgram. Taking them from the enum gives programs the same vertex layout.
            foreach (VertexAttribute attribute in Enum.GetValues<VertexAttribute>())
                gl.BindAttribLocation(handle, (uint)attribute, "a" + attribute);
            gl.LinkProgram(handle);
            if (gl.GetProgram(handle, ProgramPropertyARB.LinkStatus) == 0)
                throw new InvalidDataException(gl.GetProgramInfoLog(handle).Trim());
        }
        finally
        {
            // An attached shader is only marked here; GL frees it together with the program.
            gl.DeleteShader(vertexShader);
            gl.DeleteShader(fragmentShader);
        }

        // FindUniforms uploads sampler units with Uniform1, which writes to the current program.
        device.Use(handle);
        uniforms = FindUniforms();
        uint bones = gl.GetUniformBlockIndex(handle, "Bones");
        // GL returns the largest uint when the program has no active block of that name, as in a
        // shader without skinning.
        if (bones != uint.MaxValue)
            gl.UniformBlockBinding(handle, bones, GlDevice.BoneBinding);
    }

    /// <summary>
    /// Finalizers run on a thread of their own, without the GL context, so the deletion is queued.
    /// This also covers a constructor that threw after creating the program.
    /// </summary>
    ~GlProgram() => device.QueueDelete(static (gl, handle) => gl.DeleteProgram(handle), handle);

    /// <summary>Binds the program and sets its uniforms and textures for one draw call.</summary>
    public void Use(DrawContext drawContext, Material material, in DrawValues values)
    {
        device.Use(handle);
        // Iterates by reference: Send updates the caches inside the struct, and a copy would lose
        // them.
        foreach (ref Uniform uniform in uniforms.AsSpan())
        {
            // The order matters: the ids filled here come first, then samplers, which need a bound
            // texture rather than an upload, and the remaining uniforms fall through to the
            // property lookup.
            if (uniform.Id == modelMatrixId)
                uniform.Send(device.Gl, new ReadOnlySpan<Matrix4>(in values.Matrix));
            else if (uniform.Id == clipId)
                uniform.Send(device.Gl, values.Clip);
            else if (uniform.Id == sinceShaderId)
                uniform.Send(device.Gl, new Vector4((float)drawContext.SecondsSince(material.ShaderSince)));
            else if (uniform.Unit >= 0)
                drawContext.UseTexture(uniform.Unit, uniform.IsShadowSampler, uniform.Id == PropertyNames.MainTexture && values.MainTexture != null
                    ? values.MainTexture
                    : drawContext.FindTexture(uniform.Id, material, values.Block, values.Overridden));
            else
                uniform.Send(device.Gl, in drawContext.FindProperty(uniform.Id, material, values.Block, values.Overridden));
        }
    }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        device.QueueDelete(static (gl, handle) => gl.DeleteProgram(handle), handle);
        handle = 0;
    }

    private static uint Compile(GL gl, ShaderType type, string text)
    {
        uint shader = gl.CreateShader(type);
        gl.ShaderSource(shader, text);
        gl.CompileShader(shader);
        if (gl.GetShader(shader, ShaderParameterName.CompileStatus) != 0)
            return shader;
        string log = gl.GetShaderInfoLog(shader).Trim();
        gl.DeleteShader(shader);
        throw new InvalidDataException(log);
    }

    private Uniform[] FindUniforms()
    {
        var found = new List<Uniform>();
        int count = device.Gl.GetProgram(handle, ProgramPropertyARB.ActiveUniforms), units = 0;
        for (uint i = 0; i < count; i++)
        {
            string name = device.Gl.GetActiveUniform(handle, i, out int size, out UniformType type);
            int location = device.Gl.GetUniformLocation(handle, name);
            // Members of a uniform block, such as the bones, are active but have no location of
            // their own; GL reports -1.
            if (location < 0)
                continue;
            // GL reports an array by its first element, so "_Rows[0]" is registered as "_Rows",
            // the name that properties are set under.
            int bracket = name.IndexOf('[');
            var uniform = new Uniform
            {
                Id = Shader.Property(bracket < 0 ? name : name[..bracket]),
                Location = location,
                Size = size,
                Type = type,
                Unit = type is UniformType.Sampler2D or UniformType.Sampler2DShadow ? units++ : -1,
            };
            if (uniform.Unit >= GlDevice.MaxTextures)
                throw new InvalidDataException($"It reads more than {GlDevice.MaxTextures} textures.");
            if (uniform.Unit >= 0)
                device.Gl.Uniform1(location, uniform.Unit);
            found.Add(uniform);
        }

        return [.. found];
    }

    /// <summary>One uniform of the program. It caches its last value to skip redundant uploads.</summary>
    private struct Uniform
    {
        public int Id, Location, Size, Unit;
        public UniformType Type;
        /// <summary>
        /// Last uploaded values, null until the first upload. Arrays aren't cached here.
        /// </summary>
        private Vector4? vector;
        private Matrix4? matrix;
        /// <summary>
        /// True while the uniform holds its default because no property was found. It spares
        /// arrays, which have no cached value, from being zeroed again on each draw.
        /// </summary>
        private bool isDefault;

        public readonly bool IsShadowSampler => Type == UniformType.Sampler2DShadow;

        public void Send(GL gl, in PropertyValue value)
        {
            // A null reference means that the lookup found no value. The default must then be
            // uploaded, or the previous material's value would remain.
            if (Unsafe.IsNullRef(in value))
            {
                if (!isDefault)
                    SendDefault(gl);
                isDefault = true;
                return;
            }

            isDefault = false;
            // Integer is the number of elements in use, which may be less than the array's length.
            if (value.Kind == PropertyKind.Matrices && Type == UniformType.FloatMat4)
                Send(gl, ((Matrix4[])value.Reference!).AsSpan(0, value.Integer));
            else if (value.Kind == PropertyKind.Vectors && Size > 1)
                Send(gl, ((Vector4[])value.Reference!).AsSpan(0, value.Integer));
            // The driver shortens an array to the elements that the shader reads.
            else if (value.Kind == PropertyKind.Vectors && value.Integer > 0)
                Send(gl, ((Vector4[])value.Reference!)[0]);
            else if (Type == UniformType.Int && value.Kind == PropertyKind.Int)
                SendInt(gl, value.Integer);
            else
                Send(gl, value.Vector);
        }

        public void Send(GL gl, Vector4 value)
        {
            // A single vector is not applied to an array uniform.
            if (vector == value || Size > 1)
                return;
            vector = value;
            switch (Type)
            {
                case UniformType.Float: gl.Uniform1(Location, value.X); break;
                case UniformType.FloatVec2: gl.Uniform2(Location, value.X, value.Y); break;
                case UniformType.FloatVec3: gl.Uniform3(Location, value.X, value.Y, value.Z); break;
                case UniformType.FloatVec4: gl.Uniform4(Location, value.X, value.Y, value.Z, value.W); break;
                // The cast drops the fraction: 2.9 arrives as 2.
                case UniformType.Int: gl.Uniform1(Location, (int)value.X); break;
                case UniformType.Bool: gl.Uniform1(Location, value.X != 0 ? 1 : 0); break;
            }
        }

        public void Send(GL gl, ReadOnlySpan<Matrix4> values)
        {
            if (Type != UniformType.FloatMat4 || values.Length == 0)
                return;
            // Only a single matrix is compared with the cache; arrays are uploaded every time.
            if (Size == 1)
            {
                if (matrix == values[0])
                    return;
                matrix = values[0];
            }

            // The smaller count wins: with Size 4, two matrices fill elements 0 and 1 and leave
            // the others as they were, while six are cut to four.
            fixed (Matrix4* first = values)
                gl.UniformMatrix4(Location, (uint)Math.Min(Size, values.Length), transpose: false, (float*)first);
        }

        private readonly void Send(GL gl, ReadOnlySpan<Vector4> values)
        {
            if (Type != UniformType.FloatVec4 || values.Length == 0)
                return;
            fixed (Vector4* first = values)
                gl.Uniform4(Location, (uint)Math.Min(Size, values.Length), (float*)first);
        }

        /// <summary>Uploads an integer directly: a large one would lose precision as a float.</summary>
        private void SendInt(GL gl, int value)
        {
            // The integer bypasses the vector cache, which must be forgotten. Otherwise, after
            // sending 0, then the integer 5, then 0 again, the last upload would be skipped and 5
            // would stay.
            vector = null;
            gl.Uniform1(Location, value);
        }

        private void SendDefault(GL gl)
        {
            // A missing single matrix becomes the identity, so that it leaves positions unchanged;
            // other single values become zero.
            if (Size > 1)
                SendZeros(gl);
            else if (Type == UniformType.FloatMat4)
                Send(gl, [Matrix4.Identity]);
            else
                Send(gl, default(Vector4));
        }

        /// <summary>Zeroes a uniform array, which may still hold another material's values.</summary>
        private readonly void SendZeros(GL gl)
        {
            // Sixteen floats per element suit the larger case, a matrix. For Size 32 that is 512
            // floats, of which a vec4 array reads the first 128.
            float* zeros = stackalloc float[16 * Size];
            if (Type == UniformType.FloatMat4)
                gl.UniformMatrix4(Location, (uint)Size, transpose: false, zeros);
            else if (Type == UniformType.FloatVec4)
                gl.Uniform4(Location, (uint)Size, zeros);
        }
    }
}
