namespace SceneOrnament.TileRenderer;

/// <summary>One culling pass for the worker thread.</summary>
public struct CullingRequest
{
    public IntRect mViewRect;

    /// <summary>The worker locks this table while it reads it and <see cref="mNodesReadOnly"/>.</summary>
    public Dictionary<Int2, Tile> mTilesReadOnly;
    public Dictionary<uint, RenderNode> mNodesReadOnly;

    /// <summary>Belongs to the worker until it has invoked <see cref="mCallBack"/>.</summary>
    public MatrixBuffer mBufferWriteOnly;
    public bool mFrustumCulling;

    /// <summary>Null unless <see cref="mFrustumCulling"/> is set.</summary>
    public Plane[]? mCameraPlanes;

    /// <summary>Invoked on the worker thread.</summary>
    public TileCullingThread.OnCompleted mCallBack;
}
