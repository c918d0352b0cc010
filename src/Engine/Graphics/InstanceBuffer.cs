using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The places at which one mesh is drawn many times, with or without values of each.</summary>
internal sealed class InstanceBuffer(GlDevice card) : IDisposable
{
    private int capacity;

    ~InstanceBuffer() => card.Drop(static (gl, handle) => gl.DeleteBuffer(handle), Handle);

    public uint Handle { get; private set; }
    public int Count { get; private set; }

    /// <summary>Whether each has values of its own.</summary>
    public bool HasValues { get; private set; }

    public int Stride => HasValues ? Unsafe.SizeOf<Instance>() : Unsafe.SizeOf<Matrix4>();

    public void Write(ReadOnlySpan<Matrix4> places)
    {
        (Count, HasValues) = (places.Length, false);
        Write(MemoryMarshal.AsBytes(places));
    }

    public void Write(ReadOnlySpan<Instance> instances)
    {
        (Count, HasValues) = (instances.Length, true);
        Write(MemoryMarshal.AsBytes(instances));
    }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        card.Drop(static (gl, handle) => gl.DeleteBuffer(handle), Handle);
        Handle = 0;
    }

    private unsafe void Write(ReadOnlySpan<byte> bytes)
    {
        if (Handle == 0)
            Handle = card.Gl.GenBuffer();
        card.Gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, Handle);
        // New memory each time: draw calls that are still on their way keep the old one.
        capacity = Math.Max(capacity, bytes.Length);
        card.Gl.BufferData(BufferTargetARB.CopyWriteBuffer, (nuint)capacity, null, BufferUsageARB.StreamDraw);
        card.Gl.BufferSubData(BufferTargetARB.CopyWriteBuffer, 0, bytes);
    }
}
