using Engine.Application;
using Engine.Assets;

namespace BrennAsset;

/// <summary>Loads a bundle or a raw file by web request, with retries.</summary>
public sealed class LoadWebBundleOrFileOperation : PackageOperation
{
    private const int Timeout = 30;
    private const float RetryDelay = 1;

    private readonly string url;
    private readonly bool isBundle;
    private int failedRetryCnt;
    private StageWebDataRequester? downloader;
    private ESteps steps;
    private float tryTimer;
    private Bundle? bundle;
    private byte[]? rawBytes;

    private LoadWebBundleOrFileOperation(string url, int failedRetryCnt, bool isBundle)
    {
        this.url = url;
        this.failedRetryCnt = failedRetryCnt;
        this.isBundle = isBundle;
    }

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

    public Bundle? GetBundle() => bundle;

    public byte[]? GetRawBytes() => rawBytes;

    protected override void Begin() => steps = ESteps.PrepareLoad;

    protected override void Step()
    {
        if (steps == ESteps.PrepareLoad)
        {
            tryTimer = 0;
            downloader = new StageWebDataRequester();
            if (isBundle)
                downloader.SendRequestAssetBundle(url, Timeout);
            else
                downloader.SendRequest(url, Timeout);
            steps = ESteps.Load;
        }

        if (steps == ESteps.Load)
            Load();
        else if (steps == ESteps.ReTry)
            ReTry();
    }

    protected override void ReleaseResources()
    {
        downloader?.Dispose();
        downloader = null;
    }

    private static LoadWebBundleOrFileOperation Start(LoadWebBundleOrFileOperation operation)
    {
        OperationSystem.StartOperation(operation);
        return operation;
    }

    private void Load()
    {
        Progress = downloader!.Progress();
        if (!downloader.IsDone())
            return;
        if (downloader.HasError())
        {
            Error = downloader.GetError();
            BrennLogger.Error($"_downloader error :{Error}");
            ReleaseResources();
            steps = ESteps.ReTry;
            return;
        }

        if (isBundle)
            bundle = downloader.GetAssetBundle();
        else
            rawBytes = downloader.GetData();
        steps = ESteps.Done;
        Succeed();
    }

    private void ReTry()
    {
        if (failedRetryCnt <= 0)
        {
            steps = ESteps.Done;
            Fail(Error);
            return;
        }

        tryTimer += Time.UnscaledDelta;
        if (tryTimer <= RetryDelay)
            return;
        failedRetryCnt--;
        steps = ESteps.PrepareLoad;
    }
}
