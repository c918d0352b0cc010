namespace QUON.Common;

/// <summary>How an object is put on a model.</summary>
public enum EAttachMode
{
    /// <summary>Once, at the model's own place.</summary>
    Spawn = 0,
    /// <summary>Once, at the bone's place.</summary>
    Follow = 1,
    /// <summary>Once, at the bone's place.</summary>
    UseBonePos = 2,
    /// <summary>It hangs on the bone.</summary>
    UseBone = 3,
    None = 4,
}
