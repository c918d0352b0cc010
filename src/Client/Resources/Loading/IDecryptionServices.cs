namespace BrennAsset;

/// <summary>Knows how the files of bundles are to be opened.</summary>
public interface IDecryptionServices
{
    /// <summary>Where the data begins in the file.</summary>
    long LoadFromFileOffset(DecryptFileInfo fileInfo);

    byte[] LoadFromMemory(DecryptFileInfo fileInfo);

    Stream LoadFromStream(DecryptFileInfo fileInfo);

    /// <summary>Unpacks an archive of one file and gives the path of that file.</summary>
    string SingleFileUnzip(DecryptFileInfo fileInfo);

    uint GetManagedReadBufferSize();
}

/// <summary>A bundle's file.</summary>
public struct DecryptFileInfo
{
    public string BundleName;
    public string FilePath;
    /// <summary>The folder for what is unpacked.</summary>
    public string UnzipPath;
}
