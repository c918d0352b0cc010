using BrennAsset;
using Engine.Application;

namespace QUON.Downloader;

/// <summary>A worker that downloads one file at a time on its own thread. Its owner polls <see cref="state"/> and decides on retries.</summary>
public class Downloader : IDisposable
{
    private const int RETRY_COUNTER = 2;
    private const int IdleMilliseconds = 5;

    // A stopped attempt may still be writing or deleting its file when another worker is given the same path.
    private static readonly HashSet<string> pathsInUse = [];
    private static string? cachePath;

    // The URL that served the last file is tried first, or each file would wait for a mirror that doesn't answer. Static, because workers are short-lived.
    private static volatile int workingUrlIndex;

    private readonly Lock gate = new();
    private readonly HttpDownloadFile loader;
    private volatile DownloadState currentState;
    private volatile bool isStopped;
    private volatile bool isDisposed;
    private Thread? thread;
    private string? tempFilePath;
    private int retries;
    private int nextUrlIndex;
    private int firstUrlIndex;

    // Incremented on stop and restart, so that the result of an outdated attempt is ignored.
    private int currentAttempt;

    static Downloader() => App.Ended += static () => (cachePath, workingUrlIndex) = (null, 0);

    public Downloader() => loader = new HttpDownloadFile();

    /// <param name="hasFrames">Whether <see cref="Update"/> is still called; a speed limit applies only then. Called on the worker thread.</param>
    internal Downloader(Func<bool> hasFrames) => loader = new HttpDownloadFile { HasFrames = hasFrames };

    public enum DownloadState
    {
        /// <summary>Idle, or stopped.</summary>
        None,
        /// <summary>Waiting for the worker thread to begin an attempt.</summary>
        Ready,
        Ing,
        Success,
        /// <summary>All URLs have failed.</summary>
        DataProcessingError,
    }

    /// <summary>The folder for partial downloads, with a trailing slash.</summary>
    public static string CachePath => cachePath ??= PathHelper.GetPersistentRootPath() + "/temp/";

    public DownloaderTaskData? m_TaskData { get; private set; }

    public DownloadState state
    {
        get => isStopped ? DownloadState.None : currentState;
        set
        {
            lock (gate)
                currentState = value;
        }
    }

    /// <summary>Creates or empties the folder for partial downloads.</summary>
    public static void ClearCacheFolder()
    {
        var folder = new DirectoryInfo(CachePath);
        if (!folder.Exists)
        {
            folder.Create();
            return;
        }

        foreach (DirectoryInfo subfolder in folder.GetDirectories())
            subfolder.Delete(recursive: true);
        foreach (FileInfo file in folder.GetFiles())
            file.Delete();
    }

    /// <summary>Whether a worker is writing to a path, so that its file is incomplete.</summary>
    internal static bool IsWriting(string path)
    {
        lock (pathsInUse)
            return pathsInUse.Contains(path);
    }

    /// <summary>Starts a task. <paramref name="reSetRef"/> resets the retry count; otherwise the remaining retries carry over.</summary>
    public void Download(DownloaderTaskData? taskData, bool reSetRef)
    {
        if (taskData == null)
        {
            Log.Error("taskData is null");
            return;
        }

        taskData.curDownSize = 0;
        Assign(taskData, reSetRef);
    }

    /// <summary>Starts a task, resetting the retry count if the task's <see cref="DownloaderTaskData.reSetRef"/> is set.</summary>
    public void Download(DownloaderTaskData? data)
    {
        if (data == null)
            Log.Error("taskData is null");
        else
            Assign(data, data.reSetRef);
    }

    public void ClearState() => state = DownloadState.None;

    public bool IsWorking() => state != DownloadState.None;

    /// <summary>Call every frame: it renews the read budget of a speed-limited download.</summary>
    public void Update() => loader.Update();

    /// <summary>Limits reading to <see cref="DownloaderManager.LimitPerReadTimes"/> KB per frame.</summary>
    public void SetLimitSpeed(bool limitSpeed) => loader.limitSpeed = limitSpeed;

    public DownloaderTaskData? GetTaskData() => m_TaskData;

    /// <summary>The bytes downloaded so far, or the task's expected size once the attempt has ended.</summary>
    public uint GetDownSize() => state switch
    {
        DownloadState.Ready => 0,
        DownloadState.Ing => (uint)loader.curPosition,
        _ => m_TaskData?.downSize ?? 0,
    };

    /// <summary>Uses up one retry and starts again with the first URL.</summary>
    public void ReTry()
    {
        retries--;
        lock (gate)
            Restart();
    }

    public bool IsNeedReTry() => retries > 0 && Device.Reachability != Reachability.None && m_TaskData is
    {
        errorCode: not (DownloadErrorCodeDefine.NETWORK_ERROR_500 or DownloadErrorCodeDefine.NETWORK_ERROR_401
            or DownloadErrorCodeDefine.NETWORK_ERROR_404 or DownloadErrorCodeDefine.NETWORK_ERROR_CONNECT_FAILURE),
    };

    /// <summary>Cancels the task without waiting for the worker thread.</summary>
    public void Stop()
    {
        lock (gate)
        {
            loader.Cancel();
            isStopped = true;
            currentAttempt++;
        }
    }

    /// <summary>Stops the worker permanently, without waiting for its thread to exit.</summary>
    public void Dispose()
    {
        Stop();
        isDisposed = true;
        thread = null;
        GC.SuppressFinalize(this);
    }

    private void Assign(DownloaderTaskData task, bool resetRetries)
    {
        ObjectDisposedException.ThrowIf(isDisposed, this);
        if (resetRetries)
            retries = RETRY_COUNTER;
        lock (gate)
        {
            m_TaskData = task;
            // The name comes from a server: replace separators so that it can't escape the folder.
            tempFilePath = string.IsNullOrEmpty(task.tmpFileName) ? null : $"{CachePath}tmp{task.tmpFileName.Replace('/', '_').Replace('\\', '_')}.quon";
            Restart();
        }

        if (thread != null)
            return;
        thread = new Thread(ThreadLogic) { IsBackground = true, Name = "Download" };
        thread.Start();
    }

    private void Restart()
    {
        currentAttempt++;
        nextUrlIndex = 0;
        firstUrlIndex = workingUrlIndex;
        currentState = DownloadState.Ready;
        isStopped = false;
    }

    private void ThreadLogic()
    {
        while (!isDisposed)
        {
            if (!TryBeginAttempt(out HttpDownloadTaskData? data, out string? savePath, out int attempt))
            {
                Thread.Sleep(IdleMilliseconds);
                continue;
            }

            try
            {
                Log.Info("Start Download:" + Secrets.Mask(data.downUrl));
                int code = loader.Run(data);
                if (IsCurrent(attempt))
                    EndAttempt(attempt, FinishFile(data.downFilePath, savePath, code));
            }
            finally
            {
                lock (pathsInUse)
                    pathsInUse.Remove(data.downFilePath);
            }

            Thread.Sleep(0);
        }
    }

    /// <summary>Prepares an attempt with the next URL; false when no task is ready or another attempt still uses its file.</summary>
    private bool TryBeginAttempt([NotNullWhen(true)] out HttpDownloadTaskData? data, [NotNullWhen(true)] out string? savePath, out int attempt)
    {
        (data, savePath) = (null, null);
        lock (gate)
        {
            attempt = currentAttempt;
            if (state != DownloadState.Ready || m_TaskData is not { } task)
                return false;
            string path = tempFilePath ?? task.saveFilePath;
            lock (pathsInUse)
            {
                if (!pathsInUse.Add(path))
                    return false;
            }

            savePath = task.saveFilePath;
            task.downFilePath = path;
            data = new HttpDownloadTaskData
            {
                downUrl = NextDownloadUrl(peek: false),
                downSize = task.downSize,
                downHash = task.downHash,
                checkHash = task.checkHash,
                downFilePath = path,
                resume = task.resume,
            };
            currentState = DownloadState.Ing;
            loader.ResetCancellation();
            return true;
        }
    }

    /// <summary>Moves a complete temporary file to its save path, or deletes it after a failure. Returns the final result code.</summary>
    private static int FinishFile(string path, string savePath, int code)
    {
        if (path != savePath && code == DownloadErrorCodeDefine.SUCCESS)
            code = MoveFile(path, savePath);
        if (code == DownloadErrorCodeDefine.SUCCESS)
            return code;
        Log.Warning($"Download Error : {code}");
        if (path != savePath)
            Delete(path);
        return code;
    }

    private static int MoveFile(string srcFile, string tarFile)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(tarFile))!);
            HeldFiles.Replace(srcFile, tarFile);
            return DownloadErrorCodeDefine.SUCCESS;
        }
        catch (Exception e)
        {
            Log.Error($"{srcFile} can't be moved to {tarFile}: {e.Message}");
            return DownloadErrorCodeDefine.UNKNOW_EXCEPTION;
        }
    }

    private static void Delete(string path)
    {
        try
        {
            if (File.Exists(path))
                File.Delete(path);
        }
        catch (Exception e)
        {
            Log.Warning($"{path} can't be deleted: {e.Message}");
        }
    }

    private bool IsCurrent(int attempt)
    {
        lock (gate)
            return attempt == currentAttempt;
    }

    private void EndAttempt(int attempt, int code)
    {
        lock (gate)
        {
            if (attempt != currentAttempt)
                return;
            m_TaskData!.errorCode = code;
            if (code == DownloadErrorCodeDefine.SUCCESS)
                workingUrlIndex = firstUrlIndex + nextUrlIndex - 1;
            currentState = code == DownloadErrorCodeDefine.SUCCESS ? DownloadState.Success
                : NextDownloadUrl(peek: true).Length == 0 ? DownloadState.DataProcessingError
                : DownloadState.Ready;
        }
    }

    /// <summary>The next URL to try; empty when none is left.</summary>
    private string NextDownloadUrl(bool peek)
    {
        if (nextUrlIndex < 0)
            return "";
        string[] urls = m_TaskData!.downUrls is { Length: > 0 } several ? several : [m_TaskData.downUrl];
        string url = nextUrlIndex < urls.Length ? urls[(firstUrlIndex + nextUrlIndex) % urls.Length] : "";
        if (!peek)
            nextUrlIndex = nextUrlIndex < urls.Length ? nextUrlIndex + 1 : -1;
        return url ?? "";
    }
}
