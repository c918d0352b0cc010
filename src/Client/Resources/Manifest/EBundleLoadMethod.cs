namespace BrennAsset;

/// <summary>How a bundle's file holds its data.</summary>
public enum EBundleLoadMethod : byte
{
    /// <summary>From the first byte on.</summary>
    Normal = 0,
    /// <summary>Behind a header.</summary>
    LoadFromFileOffset = 1,
    /// <summary>In an archive of one file.</summary>
    LoadFromZipFile = 2,
    LoadFromMemory = 3,
    LoadFromStream = 4,
}
