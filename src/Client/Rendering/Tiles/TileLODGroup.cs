using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

namespace SceneOrnament.TileRenderer;

/// <summary>
/// One level of detail: its ornaments filed by tile, culled on <see cref="TileCullingThread"/> and drawn instanced.
/// <see cref="TileController"/> adds one per level and enables one at a time.
/// </summary>
public sealed partial class TileLODGroup : StageBehaviour
{
    /// <summary>Not applied: the engine draws a list of any length in one call.</summary>
    public static readonly int kMaxNumInBatch = 1024;

    public int mTileSize;

    /// <summary>The tiles to draw. Set <see cref="mDirty"/> after changing it.</summary>
    public IntRect mViewRect;

    /// <summary>Also tests each node's position against the frustum that <see cref="mCamera"/> had when the pass was requested.</summary>
    public bool mFrustumCulling;
    public Camera? mCamera;

    /// <summary>The level needs a new culling pass.</summary>
    public bool mDirty;

    internal readonly InstancingBuffer mInstancingBuffer = new(2);

    private readonly MatrixBuffer forcedBuffer = new();
    private readonly Lock flipGate = new();
    private readonly TileCullingThread.OnCompleted onCompleted;
    private bool shouldFlip;
    private int renderingLayer;

    public TileLODGroup() => onCompleted = OnCullingCompleted;

    /// <summary>True from posting a request until its result is flipped in. The next buffer belongs to the worker meanwhile.</summary>
    internal bool IsAwaitingResult { get; private set; }

    /// <summary>True while the worker may read the tables. This ends before the flip, which a disabled level may never reach.</summary>
    internal bool IsCulling
    {
        get
        {
            lock (flipGate)
                return IsAwaitingResult && !shouldFlip;
        }
    }

    /// <summary>Marks the culling result as ready. Called on the worker thread.</summary>
    public void OnCullingCompleted()
    {
        lock (flipGate)
            shouldFlip = true;
    }

    /// <summary>Culls a rectangle on the calling thread, without the frustum test, and draws it for this frame only.</summary>
    public void ForceUpdateOnce(IntRect newViewRect)
    {
        forcedBuffer.Clear();
        forcedBuffer.Fill(newViewRect, mTilesDic, mRenderNodesDic, frustum: null);
        Draw(forcedBuffer);
    }

    // Not in OnStarted: ForceUpdateOnce may draw before the level's first frame.
    protected override void OnCreated() => renderingLayer = LayerUtils.EntityLayer;

    protected override void OnFrame()
    {
        FlipBuffer();
        if (mDirty && !IsAwaitingResult && TileCullingThread.CanRequest)
            RequestCulling();
    }

    protected override void OnLateFrame() => Draw(mInstancingBuffer.mCurrent);

    private void FlipBuffer()
    {
        lock (flipGate)
        {
            if (!shouldFlip)
                return;
            mInstancingBuffer.Flip();
            shouldFlip = false;
            IsAwaitingResult = false;
        }
    }

    private void RequestCulling()
    {
        mInstancingBuffer.mNext.Clear();
        TileCullingThread.Request(new()
        {
            mViewRect = mViewRect,
            mTilesReadOnly = mTilesDic,
            mNodesReadOnly = mRenderNodesDic,
            mBufferWriteOnly = mInstancingBuffer.mNext,
            mFrustumCulling = mFrustumCulling,
            mCameraPlanes = mFrustumCulling && mCamera != null ? FrustumOf(mCamera) : null,
            mCallBack = onCompleted,
        });
        TileCullingThread.sEventLock.Set();
        IsAwaitingResult = true;
        mDirty = false;
    }

    private static Plane[] FrustumOf(Camera camera)
    {
        var planes = new Plane[6];
        (camera.Projection * camera.View).FrustumPlanes(planes);
        return planes;
    }

    private void Draw(MatrixBuffer buffer)
    {
        foreach (var ((meshId, materialId), matrices) in buffer.Batches)
        {
            if (mMeshDic.TryGetValue(meshId, out Mesh? mesh) && mMatDic.TryGetValue(materialId, out Material? material))
                Drawing.DrawInstanced(mesh, material, matrices, renderingLayer, buffer.Version);
        }
    }
}
