namespace SceneOrnament.TileRenderer;

/// <summary>A ring of matrix buffers: the main thread draws the current one while the culling thread fills the next.</summary>
public sealed class InstancingBuffer(int size)
{
    private readonly MatrixBuffer[] buffers = [.. Enumerable.Range(0, size).Select(static _ => new MatrixBuffer())];
    private int current;

    public MatrixBuffer mCurrent => buffers[current];

    public MatrixBuffer mNext => buffers[NextIndex];

    private int NextIndex => (current + 1) % buffers.Length;

    public void Flip() => current = NextIndex;
}
