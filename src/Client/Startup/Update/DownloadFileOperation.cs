using QUON.Common;
using QUON.Downloader;

/// <summary>Downloads one file.</summary>
public class DownloadFileOperation : AsyncOperationBase
{
    private readonly string m_Url = "";
    private readonly string[]? m_Urls;
    private readonly string m_SavePath, m_TempFileName;
    private readonly Action<int>? m_DownloadEndCallBack;
    private readonly bool m_Resume;
    private ESteps _steps;
    private Downloader? _downloader;

    /// <summary>The callback gets the result's code: 0, or one of the downloader's.</summary>
    public DownloadFileOperation(string url, string savePath, string tempFileName, Action<int>? callback, bool resume)
        : this(savePath, tempFileName, callback, resume) => m_Url = url;

    /// <summary>With several addresses, tried in turn.</summary>
    public DownloadFileOperation(string[]? urls, string savePath, string tempFileName, Action<int>? callback, bool resume)
        : this(savePath, tempFileName, callback, resume) => m_Urls = urls;

    private DownloadFileOperation(string savePath, string tempFileName, Action<int>? callback, bool resume) =>
        (m_SavePath, m_TempFileName, m_DownloadEndCallBack, m_Resume) = (savePath, tempFileName, callback, resume);

    private enum ESteps
    {
        None = 0,
        DownloadFile = 1,
        WaitADownloadFile = 2,
        Done = 3,
    }

    internal override void InternalOnStart() => _steps = ESteps.DownloadFile;

    internal override void InternalOnUpdate()
    {
        if (_steps != ESteps.DownloadFile)
            return;
        if (_downloader == null)
        {
            _downloader = new Downloader();
            _downloader.Download(m_Urls is { Length: > 0 }
                ? new DownloaderTaskData(m_Urls, 0, m_SavePath, m_TempFileName, m_Resume)
                : new DownloaderTaskData(m_Url, 0, m_SavePath, m_TempFileName, m_Resume));
            return;
        }

        _downloader.Update();
        switch (_downloader.state)
        {
            case Downloader.DownloadState.Success:
                End(EOperationStatus.Succeed, 0);
                break;
            case Downloader.DownloadState.DataProcessingError when _downloader.IsNeedReTry():
                _downloader.ReTry();
                break;
            case Downloader.DownloadState.DataProcessingError:
                DownloaderTaskData task = _downloader.m_TaskData!;
                Error = $"down {task.downUrl} failed ==> errorcode : {task.errorCode}";
                End(EOperationStatus.Failed, task.errorCode);
                break;
        }
    }

    internal override void InternalOnAbort() => _downloader?.Dispose();

    private void End(EOperationStatus status, int code)
    {
        (_steps, Status) = (ESteps.Done, status);
        _downloader!.Dispose();
        _downloader = null;
        m_DownloadEndCallBack?.Invoke(code);
    }
}
