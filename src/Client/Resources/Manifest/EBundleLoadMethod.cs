namespace BrennAsset;

/// <summary>How a bundle's data is stored in its file.</summary>
public enum EBundleLoadMethod : byte
{
    /// <summary>The file is the data.</summary>
    Normal = 0,
    /// <summary>The data follows a header.</summary>
    LoadFromFileOffset = 1,
    /// <summary>The data is the only file in a zip archive.</summary>
    LoadFromZipFile = 2,
    LoadFromMemory = 3,
    LoadFromStream = 4,
}
