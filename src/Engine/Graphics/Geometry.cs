using System.Runtime.InteropServices;
using Engine.Application;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A vertex buffer and an index buffer on the GPU. Both allow partial updates, and grow on demand without losing their content.</summary>
internal sealed unsafe class Geometry(VertexLayout layout) : IDisposable
{
    private GlDevice? device;
    private uint vertexArray, vertexBuffer, indexBuffer;
    private int vertexBytes, indexBytes;

    ~Geometry() => QueueDelete();

    public VertexLayout Layout { get; } = layout;

    /// <summary>Draws a line list instead of a triangle list.</summary>
    public bool IsLines { get; init; }

    /// <summary>Uploads a range of vertices, starting at vertex <paramref name="first"/>.</summary>
    public void WriteVertices<T>(int first, ReadOnlySpan<T> vertices) where T : unmanaged
    {
        if (TryGetDevice() && !vertices.IsEmpty)
            Write(ref vertexBuffer, ref vertexBytes, first * Layout.Stride, MemoryMarshal.AsBytes(vertices));
    }

    /// <summary>Uploads a range of indices, starting at index <paramref name="first"/>. The values are absolute vertex indices.</summary>
    public void WriteIndices(int first, ReadOnlySpan<int> indices)
    {
        if (TryGetDevice() && !indices.IsEmpty)
            Write(ref indexBuffer, ref indexBytes, first * sizeof(int), MemoryMarshal.AsBytes(indices));
    }

    /// <summary>Frees the GPU buffers. Main thread only.</summary>
    public void Dispose()
    {
        QueueDelete();
        vertexArray = vertexBuffer = indexBuffer = 0;
        vertexBytes = indexBytes = 0;
    }

    /// <summary>Binds the vertex array for drawing. <paramref name="common"/> supplies the properties when the instances have only matrices.</summary>
    public void Bind(GlDevice device, InstanceBuffer? instances, in Instance common)
    {
        GL gl = device.Gl;
        if (vertexArray == 0)
        {
            vertexArray = gl.GenVertexArray();
            device.UseVertexArray(vertexArray);
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer);
            foreach (VertexElement element in Layout.Elements)
                SetAttributePointer(gl, element);
            gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indexBuffer);
        }
        else
        {
            device.UseVertexArray(vertexArray);
        }

        // The default colour for vertices without one. Set each time, because a draw call may leave it undefined.
        gl.VertexAttrib4((uint)VertexAttribute.Color, 1f, 1f, 1f, 1f);
        // A mesh without bone weights follows bone 0.
        gl.VertexAttrib4((uint)VertexAttribute.Bones, 0f, 0f, 0f, 0f);
        gl.VertexAttrib4((uint)VertexAttribute.Weights, 1f, 0f, 0f, 0f);
        if (instances != null)
            BindInstances(gl, instances, common);
    }

    private static void BindInstances(GL gl, InstanceBuffer instances, in Instance common)
    {
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, instances.Handle);
        int parts = instances.Stride / sizeof(Vector4);
        for (int i = 0; i < parts; i++)
        {
            uint index = (uint)VertexAttribute.Place + (uint)i;
            gl.EnableVertexAttribArray(index);
            gl.VertexAttribPointer(index, 4, VertexAttribPointerType.Float, normalized: false, (uint)instances.Stride, (void*)(i * sizeof(Vector4)));
            gl.VertexAttribDivisor(index, 1);
        }

        if (instances.HasValues)
            return;
        gl.VertexAttrib4((uint)VertexAttribute.Instance0, common.First.X, common.First.Y, common.First.Z, common.First.W);
        gl.VertexAttrib4((uint)VertexAttribute.Instance1, common.Second.X, common.Second.Y, common.Second.Z, common.Second.W);
    }

    private void SetAttributePointer(GL gl, VertexElement element)
    {
        uint index = (uint)element.Attribute;
        gl.EnableVertexAttribArray(index);
        (int count, VertexAttribPointerType type, bool normalized) = element.Format switch
        {
            VertexFormat.Float2 => (2, VertexAttribPointerType.Float, false),
            VertexFormat.Float3 => (3, VertexAttribPointerType.Float, false),
            VertexFormat.Float4 => (4, VertexAttribPointerType.Float, false),
            VertexFormat.Color32 => (4, VertexAttribPointerType.UnsignedByte, true),
            _ => (4, VertexAttribPointerType.UnsignedShort, false),
        };
        gl.VertexAttribPointer(index, count, type, normalized, (uint)Layout.Stride, (void*)element.Offset);
    }

    private bool TryGetDevice()
    {
        device ??= Module<GraphicsState>.Current.Device;
        return device != null;
    }

    private void Write(ref uint buffer, ref int capacity, int start, ReadOnlySpan<byte> bytes)
    {
        GL gl = device!.Gl;
        int end = start + bytes.Length;
        if (end > capacity)
            Grow(ref buffer, ref capacity, end);
        // The copy-write binding is not vertex array state, so the bound vertex array stays intact.
        gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, buffer);
        gl.BufferSubData(BufferTargetARB.CopyWriteBuffer, start, bytes);
    }

    private void Grow(ref uint buffer, ref int capacity, int minCapacity)
    {
        GL gl = device!.Gl;
        int size = capacity == 0 ? minCapacity : Math.Max(minCapacity, capacity * 2);
        uint larger = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, larger);
        gl.BufferData(BufferTargetARB.CopyWriteBuffer, (nuint)size, null, BufferUsageARB.DynamicDraw);
        if (capacity > 0)
        {
            gl.BindBuffer(BufferTargetARB.CopyReadBuffer, buffer);
            gl.CopyBufferSubData(CopyBufferSubDataTarget.CopyReadBuffer, CopyBufferSubDataTarget.CopyWriteBuffer, 0, 0, (nuint)capacity);
        }

        device.QueueDelete(static (gl, handle) => gl.DeleteBuffer(handle), buffer);
        device.QueueDelete(static (gl, handle) => gl.DeleteVertexArray(handle), vertexArray);
        buffer = larger;
        capacity = size;
        vertexArray = 0;
    }

    private void QueueDelete()
    {
        device?.QueueDelete(static (gl, handle) => gl.DeleteVertexArray(handle), vertexArray);
        device?.QueueDelete(static (gl, handle) => gl.DeleteBuffer(handle), vertexBuffer);
        device?.QueueDelete(static (gl, handle) => gl.DeleteBuffer(handle), indexBuffer);
    }
}
