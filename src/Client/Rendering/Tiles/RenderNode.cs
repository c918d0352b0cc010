namespace SceneOrnament.TileRenderer;

/// <summary>One ornament in world space.</summary>
public sealed class RenderNode
{
    /// <summary>Unique within its level.</summary>
    public uint mId;
    public int mMeshId, mMatId;
    public Vector3 mPos;
    public Quaternion mRotation;
    public Vector3 mScale;
    public Box mBounds;

    /// <summary>Never set by the client.</summary>
    public bool mAlwaysDisplay;
}
