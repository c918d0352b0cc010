namespace BrennAsset;

/// <summary>How closely a cached file is looked at.</summary>
public enum EVerifyLevel
{
    Low = 0,
    Middle = 1,
    /// <summary>Its checksum, too.</summary>
    High = 2,
}
