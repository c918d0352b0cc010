using BrennAsset;
using Engine.Application;
using QUON.Downloader;

namespace varn;

using FileUtility = BrennAsset.FileUtility;

/// <summary>Puts a raw file into the cache by copying the built-in file or downloading it, and unzips it if needed.</summary>
public class RawFilePackRequest(bool async) : RawFileRequest(async)
{
    private PackageBundle Bundle => mainBundle.Bundle;

    private bool IsZipped => SubResType == ESubResType.SingleFileZip;

    public override void Load()
    {
        GetSubResType(Bundle.BundleName);
        if (Bundle.LoadMethod == EBundleLoadMethod.LoadFromZipFile)
            SubResType = ESubResType.SingleFileZip;
        FilePath = Bundle.CachedDataFilePath;
        switch (mainBundle.LoadMode)
        {
            case BundleInfo.ELoadMode.LoadFromStreaming when SubResType == ESubResType.Video:
                FilePath = Bundle.StreamingFilePath;
                loadState = LoadState.Loading;
                break;
            case BundleInfo.ELoadMode.LoadFromStreaming:
                loadState = LoadState.Unpack;
                break;
            case BundleInfo.ELoadMode.LoadFromCache:
                loadState = IsZipped ? LoadState.SingleFileUnzip : LoadState.Loading;
                break;
            case BundleInfo.ELoadMode.LoadFromRemote:
                loadState = LoadState.Download;
                IsAsync = true;
                Log.Warning("理论上运行不触发二进制数据边下边玩，基于同步方式实现加载必定是旧数据！！");
                break;
        }

        if (!IsAsync)
            Update();
    }

    public override bool Update()
    {
        switch (loadState)
        {
            case LoadState.Loaded or LoadState.Unload:
                Complete();
                return false;
            case LoadState.Unpack:
                return Unpack();
            case LoadState.Download:
                loadState = LoadState.CheckDownload;
                ResourceCore.GetInstance().DownBundle(mainBundle, OnLoadResult);
                return true;
            case LoadState.Loading or LoadState.SingleFileUnzip:
                if (TrySingleUnZip())
                    return true;
                End();
                return false;
            default:
                return true;
        }
    }

    public override void LoadImmediate()
    {
        IsAsync = false;
        Load();
    }

    /// <summary>Copies the built-in file into the cache. True if the request needs another update.</summary>
    private bool Unpack()
    {
        // Copy to a place outside the cache first, so that the next start can't index a copy that was interrupted.
        string copy = $"{Downloader.CachePath}copy{Bundle.FileHash}", target = Bundle.CachedDataFilePath;
        try
        {
            FileUtility.CreateFileDirectory(copy);
            PluginTool.instance.CopyAFile(BrennAssetDefine.GetRawFileStreamAssetsRelationPath(Bundle.FileName, Bundle.PackageName), copy);
            if (!File.Exists(copy) || FileUtility.GetFileSize(copy) != Bundle.FileSize)
                throw new IOException($"{Bundle.FileName} could not be copied completely from the built-in files.");
            FileUtility.CreateFileDirectory(target);
            HeldFiles.Replace(copy, target);
        }
        catch (Exception e)
        {
            if (File.Exists(copy))
                File.Delete(copy);
            Fail(e.Message);
            return false;
        }

        ResourceCore.RecordBundleFile(Bundle);
        loadState = IsZipped ? LoadState.SingleFileUnzip : LoadState.Loading;
        return IsAsync || Update();
    }

    /// <summary>Unpacks a zipped file. True if the request continues in a later frame.</summary>
    private bool TrySingleUnZip()
    {
        if (loadState != LoadState.SingleFileUnzip || assetSystemImpl.DecryptionServices is not { } services)
            return false;
        try
        {
            var archive = new DecryptFileInfo { BundleName = Bundle.FileHash, FilePath = FilePath, UnzipPath = Bundle.CachedDataUnZipFilePath ?? "" };
            FilePath = services.SingleFileUnzip(archive);
        }
        catch (Exception e)
        {
            CacheSystem.DiscardIfBroken(Bundle);
            Fail(e.Message);
            return false;
        }

        if (IsAsync)
            loadState = LoadState.Loading;
        return IsAsync;
    }

    private void End()
    {
        if (isDone)
            return;
        if (new FileInfo(FilePath) is { Exists: true } file && (IsZipped || file.Length == Bundle.FileSize))
        {
            loadState = LoadState.Loaded;
            return;
        }

        // The file was deleted or truncated from outside. Drop it from the index, so that the next load fetches it again.
        CacheSystem.DiscardIfBroken(Bundle);
        Fail($"{FilePath} is missing or truncated.");
    }

    private void OnLoadResult(bool result, DownloaderTaskData task)
    {
        if (loadState != LoadState.CheckDownload || !result)
            return;
        FilePath = Accept(task);
        loadState = IsZipped ? LoadState.SingleFileUnzip : LoadState.Loaded;
    }
}
