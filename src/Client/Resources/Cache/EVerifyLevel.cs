namespace BrennAsset;

/// <summary>How thoroughly a cached file is verified. Every level checks its size.</summary>
public enum EVerifyLevel
{
    Low = 0,
    Middle = 1,
    /// <summary>Also checks the CRC.</summary>
    High = 2,
}
