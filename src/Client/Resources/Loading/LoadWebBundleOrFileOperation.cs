using Engine.Application;
using Engine.Assets;

namespace BrennAsset;

/// <summary>Reads a bundle or a file by web request, several times if need be.</summary>
public sealed class LoadWebBundleOrFileOperation : PackageOperation
{
    private const int Timeout = 30;
    private const float RetryDelay = 1;

    private readonly string _url;
    private readonly bool _isBundle;
    private int _failedRetryCnt;
    private StageWebDataRequester? _downloader;
    private ESteps _steps;
    private float _tryTimer;
    private Bundle? _bundle;
    private byte[]? _rawBytes;

    private LoadWebBundleOrFileOperation(string url, int failedRetryCnt, bool isBundle) => (_url, _failedRetryCnt, _isBundle) = (url, failedRetryCnt, isBundle);

    private enum ESteps
    {
        None = 0,
        PrepareLoad = 1,
        Load = 2,
        Done = 3,
        ReTry = 4,
    }

    public static LoadWebBundleOrFileOperation StartLoadWebBundle(string url, int failedRetryCnt) => Start(new(url, failedRetryCnt, isBundle: true));

    public static LoadWebBundleOrFileOperation StartLoadWebRawFile(string url, int failedRetryCnt) => Start(new(url, failedRetryCnt, isBundle: false));

    public Bundle? GetBundle() => _bundle;

    public byte[]? GetRawBytes() => _rawBytes;

    protected override void Begin() => _steps = ESteps.PrepareLoad;

    protected override void Step()
    {
        if (_steps == ESteps.PrepareLoad)
        {
            _tryTimer = 0;
            _downloader = new StageWebDataRequester();
            if (_isBundle)
                _downloader.SendRequestAssetBundle(_url, Timeout);
            else
                _downloader.SendRequest(_url, Timeout);
            _steps = ESteps.Load;
        }

        if (_steps == ESteps.Load)
            Load();
        else if (_steps == ESteps.ReTry)
            ReTry();
    }

    protected override void GiveBack()
    {
        _downloader?.Dispose();
        _downloader = null;
    }

    private static LoadWebBundleOrFileOperation Start(LoadWebBundleOrFileOperation operation)
    {
        OperationSystem.StartOperation(operation);
        return operation;
    }

    private void Load()
    {
        Progress = _downloader!.Progress();
        if (!_downloader.IsDone())
            return;
        if (_downloader.HasError())
        {
            Error = _downloader.GetError();
            BrennLogger.Error($"_downloader error :{Error}");
            GiveBack();
            _steps = ESteps.ReTry;
            return;
        }

        if (_isBundle)
            _bundle = _downloader.GetAssetBundle();
        else
            _rawBytes = _downloader.GetData();
        _steps = ESteps.Done;
        Succeed();
    }

    private void ReTry()
    {
        if (_failedRetryCnt <= 0)
        {
            _steps = ESteps.Done;
            Fail(Error);
            return;
        }

        _tryTimer += Time.UnscaledDelta;
        if (_tryTimer <= RetryDelay)
            return;
        _failedRetryCnt--;
        _steps = ESteps.PrepareLoad;
    }
}
