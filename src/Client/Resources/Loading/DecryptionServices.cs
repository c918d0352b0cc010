using BrennAsset;
using Engine.Application;

namespace varn;

/// <summary>Skips the header of bundle files and unpacks zipped raw files.</summary>
public class DecryptionServices : IDecryptionServices
{
    public long LoadFromFileOffset(DecryptFileInfo fileInfo) => AssetsManager.EncryptLength;

    public byte[] LoadFromMemory(DecryptFileInfo fileInfo) => throw new NotImplementedException("not implemented");

    public Stream LoadFromStream(DecryptFileInfo fileInfo) => throw new NotImplementedException("not implemented");

    public string SingleFileUnzip(DecryptFileInfo fileInfo)
    {
        string unpacked = fileInfo.UnzipPath + fileInfo.BundleName + BrennAssetDefine.UnzipFileSuffix;
        // A crash can leave the unpacked file truncated.
        if (File.Exists(unpacked) && (!File.Exists(fileInfo.FilePath) || new FileInfo(unpacked).Length == ZipFiles.UnpackedLength(fileInfo.FilePath)))
            return unpacked;
        Log.Info($"====>> Unzip {unpacked} {fileInfo.FilePath}");
        HeldFiles.Replace(ZipFiles.Extract(fileInfo.FilePath, fileInfo.UnzipPath), unpacked);
        return unpacked;
    }

    public uint GetManagedReadBufferSize() => 1024;
}
