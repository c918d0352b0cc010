using Engine.Application;
using QUON.Common;
using QUON.Downloader;

/// <summary>Downloads one file.</summary>
public class DownloadFileOperation : AsyncOperationBase
{
    private readonly string url = "";
    private readonly string[]? urls;
    private readonly string savePath, tempFileName;
    private readonly Action<int>? downloadEndCallBack;
    private readonly bool resume;
    private ESteps steps;
    private Downloader? downloader;

    /// <summary>The callback receives 0 on success, or the downloader's error code.</summary>
    public DownloadFileOperation(string url, string savePath, string tempFileName, Action<int>? callback, bool resume)
        : this(savePath, tempFileName, callback, resume) => this.url = url;

    /// <summary>Tries the URLs in order. The callback receives 0 on success, or the downloader's error code.</summary>
    public DownloadFileOperation(string[]? urls, string savePath, string tempFileName, Action<int>? callback, bool resume)
        : this(savePath, tempFileName, callback, resume) => this.urls = urls;

    private DownloadFileOperation(string savePath, string tempFileName, Action<int>? callback, bool resume)
    {
        this.savePath = savePath;
        this.tempFileName = tempFileName;
        downloadEndCallBack = callback;
        this.resume = resume;
    }

    private enum ESteps
    {
        None = 0,
        DownloadFile = 1,
        WaitADownloadFile = 2,
        Done = 3,
    }

    internal override void InternalOnStart() => steps = ESteps.DownloadFile;

    internal override void InternalOnUpdate()
    {
        if (steps != ESteps.DownloadFile)
            return;
        if (downloader == null)
        {
            downloader = new Downloader();
            downloader.Download(urls is { Length: > 0 }
                ? new DownloaderTaskData(urls, 0, savePath, tempFileName, resume)
                : new DownloaderTaskData(url, 0, savePath, tempFileName, resume));
            return;
        }

        downloader.Update();
        switch (downloader.state)
        {
            case Downloader.DownloadState.Success:
                End(EOperationStatus.Succeed, 0);
                break;
            case Downloader.DownloadState.DataProcessingError when downloader.IsNeedReTry():
                downloader.ReTry();
                break;
            case Downloader.DownloadState.DataProcessingError:
                DownloaderTaskData task = downloader.m_TaskData!;
                Error = $"down {Secrets.Mask(task.downUrl)} failed ==> errorcode : {task.errorCode}";
                End(EOperationStatus.Failed, task.errorCode);
                break;
        }
    }

    internal override void InternalOnAbort() => End(EOperationStatus.Failed, DownloadErrorCodeDefine.CANCEL);

    private void End(EOperationStatus status, int code)
    {
        (steps, Status) = (ESteps.Done, status);
        downloader?.Dispose();
        downloader = null;
        Callbacks.Run(downloadEndCallBack, code);
    }
}
