using System.Runtime.InteropServices;
using Engine.Graphics;

namespace SceneOrnament.TileRenderer;

// The worker locks mTilesDic for a whole pass. The controller changes the tables between passes only, so it never waits;
// game code, which cannot tell when a pass runs, waits for its end instead of corrupting it.
public sealed partial class TileLODGroup
{
    internal readonly Dictionary<Int2, Tile> mTilesDic = [];
    internal readonly Dictionary<uint, RenderNode> mRenderNodesDic = [];
    internal readonly Dictionary<Box, HashSet<uint>> mOccludedDic = [];
    internal readonly Dictionary<int, Mesh> mMeshDic = [];
    internal readonly Dictionary<int, Material> mMatDic = [];

    private uint nextId;

    public void AddMesh(int id, Mesh mesh) => mMeshDic[id] = mesh;

    public void AddMaterial(int id, Material mat) => mMatDic[id] = mat;

    /// <summary>Adds an ornament in world space. Ids count from 0 in order of adding, starting with the placement file's records.</summary>
    public void AddNewNode(int meshId, int matId, Vector3 pos, Quaternion rot, Vector3 scale, Box bounds)
    {
        var node = new RenderNode { mId = nextId++, mMeshId = meshId, mMatId = matId, mPos = pos, mRotation = rot, mScale = scale, mBounds = bounds };
        lock (mTilesDic)
        {
            GetOrAddTile(pos).mIds.Add(node.mId);
            mRenderNodesDic[node.mId] = node;
        }

        mDirty = true;
    }

    /// <summary>Removes an ornament, hidden or not. An unknown id is ignored.</summary>
    public void RemoveNode(uint id)
    {
        lock (mTilesDic)
        {
            if (!mRenderNodesDic.Remove(id, out RenderNode? node))
                return;
            Int2 index = TileAt(node.mPos);
            if (mTilesDic.TryGetValue(index, out Tile? tile) && tile.mIds.Remove(id) && tile.mIds.Count == 0)
                mTilesDic.Remove(index);
        }

        mDirty = true;
    }

    /// <summary>Hides the nodes whose bounds touch a box. Only the tile that holds the box's centre is searched.</summary>
    public void RemoveNodesByOccluders(List<Box> occluders)
    {
        lock (mTilesDic)
        {
            foreach (Box occluder in occluders)
                Hide(occluder);
        }

        mDirty = true;
    }

    /// <summary>Shows the nodes that exactly these boxes hid, even if another occluder covers them too.</summary>
    public void RecoverNodesByOccluders(List<Box> occluders)
    {
        lock (mTilesDic)
        {
            foreach (Box occluder in occluders)
            {
                if (mOccludedDic.Remove(occluder, out HashSet<uint>? hidden))
                    GetOrAddTile(occluder.Center).mIds.AddRange(hidden);
            }
        }

        mDirty = true;
    }

    private void Hide(Box occluder)
    {
        Int2 index = TileAt(occluder.Center);
        if (!mTilesDic.TryGetValue(index, out Tile? tile))
            return;
        HashSet<uint> hidden = CollectionsMarshal.GetValueRefOrAddDefault(mOccludedDic, occluder, out _) ??= [];
        foreach (uint id in tile.mIds)
        {
            if (mRenderNodesDic.TryGetValue(id, out RenderNode? node) && node.mBounds.Overlaps(occluder))
                hidden.Add(id);
        }

        tile.mIds.RemoveAll(hidden.Contains);
        if (tile.mIds.Count == 0)
            mTilesDic.Remove(index);
    }

    private Int2 TileAt(Vector3 position) => TileUtils.WorldPosToTileIdx(position, mTileSize);

    private Tile GetOrAddTile(Vector3 position) => CollectionsMarshal.GetValueRefOrAddDefault(mTilesDic, TileAt(position), out _) ??= new();
}
