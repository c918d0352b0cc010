using System.Runtime.InteropServices;

namespace SceneOrnament.TileRenderer;

/// <summary>The result of a culling pass: the object-to-world matrices of the visible nodes, by mesh and material.</summary>
public sealed class MatrixBuffer
{
    private readonly List<Int2> tilesInView = [];

    /// <summary>A pair that is out of view keeps an empty list: the lists are large objects and are reused.</summary>
    internal Dictionary<(int MeshId, int MaterialId), List<Matrix4>> Batches { get; } = [];

    /// <summary>Changes with the content. The engine uploads a list again only when it does.</summary>
    internal int Version { get; private set; }

    internal void Clear()
    {
        foreach (List<Matrix4> matrices in Batches.Values)
            matrices.Clear();
        Version++;
    }

    /// <summary>Adds the nodes of the tiles in a rectangle, column by column; with a frustum, only those positioned inside it.</summary>
    internal void Fill(IntRect view, Dictionary<Int2, Tile> tiles, Dictionary<uint, RenderNode> nodes, Plane[]? frustum)
    {
        FindTiles(view, tiles);
        foreach (Int2 index in tilesInView)
        {
            foreach (uint id in tiles[index].mIds)
            {
                if (nodes.TryGetValue(id, out RenderNode? node) && (frustum == null || TileUtils.IsPointInFrustum(node.mPos, frustum)))
                    Add(node);
            }
        }
    }

    private void FindTiles(IntRect view, Dictionary<Int2, Tile> tiles)
    {
        tilesInView.Clear();
        if (view.Width <= 0 || view.Height <= 0)
            return;
        long right = (long)view.X + view.Width, top = (long)view.Y + view.Height;

        // With a distant far plane, the view spans millions of cells.
        if ((long)view.Width * view.Height > tiles.Count)
        {
            foreach (Int2 index in tiles.Keys)
            {
                if (index.X >= view.X && index.X < right && index.Y >= view.Y && index.Y < top)
                    tilesInView.Add(index);
            }

            tilesInView.Sort(static (a, b) => (a.X, a.Y).CompareTo((b.X, b.Y)));
            return;
        }

        for (long x = view.X; x < right; x++)
        {
            for (long y = view.Y; y < top; y++)
            {
                var index = new Int2((int)x, (int)y);
                if (tiles.ContainsKey(index))
                    tilesInView.Add(index);
            }
        }
    }

    private void Add(RenderNode node)
    {
        List<Matrix4> matrices = CollectionsMarshal.GetValueRefOrAddDefault(Batches, (node.mMeshId, node.mMatId), out _) ??= [];
        matrices.Add(Matrix4.Place(node.mPos, node.mRotation, node.mScale));
    }
}
