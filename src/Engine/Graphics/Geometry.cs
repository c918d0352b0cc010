namespace Engine.Graphics;

/// <summary>Vertices and indices on the graphics card. Parts of it can be written anew; it grows by itself and keeps what it holds.</summary>
internal sealed class Geometry(VertexLayout layout) : IDisposable
{
    public VertexLayout Layout { get; } = layout;

    /// <summary>Writes vertices from a place on; only these go to the card.</summary>
    public void WriteVertices<T>(int first, ReadOnlySpan<T> vertices) where T : unmanaged { }

    /// <summary>Writes indices from a place on; they count vertices from the start of the buffer.</summary>
    public void WriteIndices(int first, ReadOnlySpan<int> indices) { }

    /// <summary>Gives the memory back; to be called on the main thread.</summary>
    public void Dispose() { }
}
