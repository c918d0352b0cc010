using System.Text;
using BrennAsset;

namespace varn;

using FileUtility = BrennAsset.FileUtility;

/// <summary>Loads a raw file: one that is delivered as it is, not packed as an asset, and is read from the disk.</summary>
public abstract class RawFileRequest(bool async) : AssetRequest
{
    public enum ESubResType
    {
        Normal = 0,
        Video = 1,
        SingleFileZip = 2,
    }

    /// <summary>The path of the file, valid once the request is done.</summary>
    public string FilePath { get; protected set; } = "";

    public bool IsAsync { get; protected set; } = async;

    public ESubResType SubResType { get; protected set; }

    public override float progress => isDone ? 1 : 0;

    public string GetRawFilePath() => FilePath;

    /// <summary>The file's bytes; null when there is no file.</summary>
    public virtual byte[]? GetRawFileData() => FileUtility.ReadAllBytes(FilePath);

    /// <summary>The file's text; null when there is no file.</summary>
    public virtual string? GetRawFileText() => File.Exists(FilePath) ? File.ReadAllText(FilePath, Encoding.UTF8) : null;

    /// <summary>
    /// Reads the file and verifies its size and hash against the manifest; use it for code and other data that must not be tampered with.
    /// On a mismatch it deletes the file, so that the next load fetches it again, and throws <see cref="InvalidDataException"/>.
    /// </summary>
    public byte[] GetCheckedRawFileData()
    {
        PackageBundle bundle = mainBundle.Bundle;
        bool zipped = SubResType == ESubResType.SingleFileZip;
        byte[]? data = zipped ? FileUtility.ReadAllBytes(bundle.CachedDataFilePath) : GetRawFileData();
        if (data != null && data.Length == bundle.FileSize && HashUtility.BytesMD5(data) == bundle.FileHash)
            return zipped ? ZipFiles.ReadSingleFile(data) : data;
        CacheSystem.Discard(bundle);
        if (zipped)
            File.Delete(FilePath);
        throw new InvalidDataException(data == null
            ? $"{url}: there is no file at {FilePath}."
            : $"{url}: the file {FilePath} does not match the manifest.");
    }

    public void GetSubResType(string assetPath) => SubResType = AssetsUtil.IsStageSupportVideo(assetPath) ? ESubResType.Video : ESubResType.Normal;

    public override void Unload()
    {
        if (loadState != LoadState.Unload)
            MarkUnloaded();
    }
}
