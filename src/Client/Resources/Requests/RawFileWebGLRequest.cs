using BrennAsset;

namespace varn;

/// <summary>Loads a raw file by web request and keeps it in memory.</summary>
public class RawFileWebGLRequest(bool async) : RawFileRequest(async)
{
    private const int Retries = 3;

    private LoadWebBundleOrFileOperation? operation;
    private byte[]? rawFileBytes;

    public override void Load()
    {
        GetSubResType(mainBundle.Bundle.BundleName);
        FilePath = mainBundle.Bundle.StreamingFilePath;
        if (mainBundle.LoadMode != BundleInfo.ELoadMode.LoadFromWebGL)
            throw new InvalidOperationException($"{url} is not a file of the web play mode.");
        if (SubResType == ESubResType.Video)
        {
            loadState = LoadState.Loaded;
            return;
        }

        operation ??= LoadWebBundleOrFileOperation.StartLoadWebRawFile(FilePath, Retries);
        loadState = LoadState.Loading;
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
            case LoadState.Download:
                loadState = LoadState.CheckDownload;
                return true;
            case LoadState.Loading when operation is not { IsDone: false }:
                if (operation == null)
                    error = "_operation = null";
                else if (operation.Status == EOperationStatus.Failed)
                    error = operation.Error;
                else
                    rawFileBytes = operation.GetRawBytes();
                loadState = LoadState.Loaded;
                return false;
            default:
                return true;
        }
    }

    public override byte[] GetRawFileData() => rawFileBytes ?? [];

    public override string GetRawFileText() => throw new NotSupportedException("UnImplement Exception!");
}
