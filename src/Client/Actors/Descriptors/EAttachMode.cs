namespace QUON.Common;

/// <summary>How an object is put on a model.</summary>
public enum EAttachMode
{
    /// <summary>Placed once at the model's position.</summary>
    Spawn = 0,
    /// <summary>Placed once at the bone's position.</summary>
    Follow = 1,
    /// <summary>Placed once at the bone's position.</summary>
    UseBonePos = 2,
    /// <summary>Parented under the bone.</summary>
    UseBone = 3,
    None = 4,
}
