namespace ShadowCache;

/// <summary>Why the cached shadow map is refitted and drawn again in this frame.</summary>
public enum DirtyType
{
    None,
    InIt,
    OutOfBounds,
    CameraViewPortChange,
    LightDirChange,
    FrameDelayInterval,
    UserDefined,
}
