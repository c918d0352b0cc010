using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The GPU buffer of an instanced draw call: one matrix per instance, optionally with per-instance properties.</summary>
internal sealed class InstanceBuffer(GlDevice device) : IDisposable
{
    private int capacity;

    ~InstanceBuffer() => device.QueueDelete(static (gl, handle) => gl.DeleteBuffer(handle), Handle);

    public uint Handle { get; private set; }
    public int Count { get; private set; }

    /// <summary>The first matrix, when the buffer holds bare matrices.</summary>
    public Matrix4 First { get; private set; }

    /// <summary>True when the buffer holds <see cref="Instance"/> records rather than bare matrices.</summary>
    public bool HasValues { get; private set; }

    public int Stride => HasValues ? Unsafe.SizeOf<Instance>() : Unsafe.SizeOf<Matrix4>();

    public void Write(ReadOnlySpan<Matrix4> matrices)
    {
        (Count, HasValues) = (matrices.Length, false);
        if (matrices.IsEmpty)
            return;
        First = matrices[0];
        Write(MemoryMarshal.AsBytes(matrices));
    }

    public void Write(ReadOnlySpan<Instance> instances)
    {
        (Count, HasValues) = (instances.Length, true);
        Write(MemoryMarshal.AsBytes(instances));
    }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        device.QueueDelete(static (gl, handle) => gl.DeleteBuffer(handle), Handle);
        Handle = 0;
    }

    private unsafe void Write(ReadOnlySpan<byte> bytes)
    {
        if (Handle == 0)
            Handle = device.Gl.GenBuffer();
        device.Gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, Handle);
        // Orphans the buffer, so that pending draw calls keep the old data and the upload doesn't stall.
        capacity = Math.Max(capacity, bytes.Length);
        device.Gl.BufferData(BufferTargetARB.CopyWriteBuffer, (nuint)capacity, null, BufferUsageARB.StreamDraw);
        device.Gl.BufferSubData(BufferTargetARB.CopyWriteBuffer, 0, bytes);
    }
}
