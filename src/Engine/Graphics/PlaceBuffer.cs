using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The places at which one mesh is drawn many times.</summary>
internal sealed class PlaceBuffer(GraphicsCard card) : IDisposable
{
    private int capacity;

    ~PlaceBuffer() => card.Drop(static (gl, handle) => gl.DeleteBuffer(handle), Handle);

    public uint Handle { get; private set; }
    public int Count { get; private set; }

    public unsafe void Write(ReadOnlySpan<Matrix4> places)
    {
        if (Handle == 0)
            Handle = card.Gl.GenBuffer();
        Count = places.Length;
        card.Gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, Handle);
        if (Count > capacity)
        {
            capacity = Count;
            card.Gl.BufferData(BufferTargetARB.CopyWriteBuffer, places, BufferUsageARB.DynamicDraw);
        }
        else
        {
            card.Gl.BufferSubData(BufferTargetARB.CopyWriteBuffer, 0, places);
        }
    }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        card.Drop(static (gl, handle) => gl.DeleteBuffer(handle), Handle);
        Handle = 0;
    }
}
