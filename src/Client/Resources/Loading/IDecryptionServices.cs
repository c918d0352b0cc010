namespace BrennAsset;

/// <summary>Decodes bundle files according to their <see cref="EBundleLoadMethod"/>.</summary>
public interface IDecryptionServices
{
    /// <summary>The offset at which the bundle's data begins in the file.</summary>
    long LoadFromFileOffset(DecryptFileInfo fileInfo);

    byte[] LoadFromMemory(DecryptFileInfo fileInfo);

    Stream LoadFromStream(DecryptFileInfo fileInfo);

    /// <summary>Unpacks a single-file archive and returns the path of the unpacked file.</summary>
    string SingleFileUnzip(DecryptFileInfo fileInfo);

    uint GetManagedReadBufferSize();
}

/// <summary>Identifies the file that <see cref="IDecryptionServices"/> is to decode.</summary>
public struct DecryptFileInfo
{
    public string BundleName;
    public string FilePath;
    /// <summary>The folder to unpack into.</summary>
    public string UnzipPath;
}
