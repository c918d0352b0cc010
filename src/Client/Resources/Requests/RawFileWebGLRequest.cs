using BrennAsset;

namespace varn;

/// <summary>A plain file that is read by a web request and kept in memory.</summary>
public class RawFileWebGLRequest(bool async) : RawFileRequest(async)
{
    private const int Retries = 3;

    private LoadWebBundleOrFileOperation? _operation;
    private byte[]? _rawFileBytes;

    public override void Load()
    {
        GetSubResType(mainBundle.Bundle.BundleName);
        FilePath = mainBundle.Bundle.StreamingFilePath;
        if (mainBundle.LoadMode != BundleInfo.ELoadMode.LoadFromWebGL)
            throw new InvalidOperationException($"{url} is no file of the web play mode.");
        if (SubResType == ESubResType.Video)
        {
            loadState = LoadState.Loaded;
            return;
        }

        _operation ??= LoadWebBundleOrFileOperation.StartLoadWebRawFile(FilePath, Retries);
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
            case LoadState.Loading when _operation is not { IsDone: false }:
                if (_operation == null)
                    error = "_operation = null";
                else if (_operation.Status == EOperationStatus.Failed)
                    error = _operation.Error;
                else
                    _rawFileBytes = _operation.GetRawBytes();
                loadState = LoadState.Loaded;
                return false;
            default:
                return true;
        }
    }

    public override byte[] GetRawFileData() => _rawFileBytes ?? [];

    public override string GetRawFileText() => throw new NotSupportedException("UnImplement Exception!");
}
