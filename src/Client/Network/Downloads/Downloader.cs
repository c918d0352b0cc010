using BrennAsset;
using Engine.Application;

namespace QUON.Downloader;

/// <summary>A worker that downloads one file at a time on a thread of its own. Whoever owns it looks at its state in every frame and decides about retries.</summary>
public class Downloader : IDisposable
{
    private const int RETRY_COUNTER = 2;
    private const int IdleMilliseconds = 5;

    // A stopped attempt may still write or delete its file while another worker is already asked for the same one.
    private static readonly HashSet<string> pathsInUse = [];
    private static string? cachePath;

    private readonly Lock gate = new();
    private readonly HttpDownloadFile loader = new();
    private volatile DownloadState currentState;
    private volatile bool isStopped;
    private volatile bool isDisposed;
    private Thread? thread;
    private string? tempFilePath;
    private int retries;
    private int nextUrlIndex;

    // What an attempt brings counts only while this is still its number.
    private int currentAttempt;

    static Downloader() => App.Ended += static () => cachePath = null;

    public enum DownloadState
    {
        /// <summary>Idle, or stopped.</summary>
        None,
        /// <summary>An attempt is due.</summary>
        Ready,
        Ing,
        Success,
        /// <summary>The last address has failed.</summary>
        DataProcessingError,
    }

    /// <summary>The folder of the files under way, with a slash at the end.</summary>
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

    /// <summary>Makes the folder of the files under way, or empties it.</summary>
    public static void ClearCacheFolder()
    {
        var folder = new DirectoryInfo(CachePath);
        if (!folder.Exists)
        {
            folder.Create();
            return;
        }

        foreach (DirectoryInfo below in folder.GetDirectories())
            below.Delete(recursive: true);
        foreach (FileInfo file in folder.GetFiles())
            file.Delete();
    }

    /// <summary>Takes a task, with all retries or those that are left.</summary>
    public void Download(DownloaderTaskData? taskData, bool reSetRef)
    {
        if (taskData == null)
        {
            Log.Error("taskData is null");
            return;
        }

        taskData.curDownSize = 0;
        Take(taskData, reSetRef);
    }

    /// <summary>Takes a task.</summary>
    public void Download(DownloaderTaskData? data)
    {
        if (data == null)
            Log.Error("taskData is null");
        else
            Take(data, data.reSetRef);
    }

    public void ClearState() => state = DownloadState.None;

    public bool IsWorking() => state != DownloadState.None;

    /// <summary>To be called in every frame.</summary>
    public void Update() => loader.Update();

    /// <summary>Whether only so much is read in each frame.</summary>
    public void SetLimitSpeed(bool limitSpeed) => loader.limitSpeed = limitSpeed;

    public DownloaderTaskData? GetTaskData() => m_TaskData;

    /// <summary>How much of the file is there.</summary>
    public uint GetDownSize() => state switch
    {
        DownloadState.Ready => 0,
        DownloadState.Ing => (uint)loader.curPosition,
        _ => m_TaskData?.downSize ?? 0,
    };

    /// <summary>Begins again with the first address.</summary>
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

    /// <summary>Gives the task up, without waiting for the attempt to end.</summary>
    public void Stop()
    {
        lock (gate)
        {
            loader.Cancel();
            isStopped = true;
            currentAttempt++;
        }
    }

    /// <summary>Stops for good; the thread ends by itself.</summary>
    public void Dispose()
    {
        Stop();
        isDisposed = true;
        thread = null;
        GC.SuppressFinalize(this);
    }

    private void Take(DownloaderTaskData task, bool withAllRetries)
    {
        ObjectDisposedException.ThrowIf(isDisposed, this);
        if (withAllRetries)
            retries = RETRY_COUNTER;
        lock (gate)
        {
            m_TaskData = task;
            // The name comes from a server and stays a name.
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
        currentState = DownloadState.Ready;
        isStopped = false;
    }

    private void ThreadLogic()
    {
        while (!isDisposed)
        {
            if (!Begin(out HttpDownloadTaskData? data, out string? savePath, out int attempt))
            {
                Thread.Sleep(IdleMilliseconds);
                continue;
            }

            try
            {
                Log.Info("Start Download:" + data.downUrl);
                int code = loader.Run(data);
                if (IsCurrent(attempt))
                    End(attempt, Place(data.downFilePath, savePath, code));
            }
            finally
            {
                lock (pathsInUse)
                    pathsInUse.Remove(data.downFilePath);
            }

            Thread.Sleep(0);
        }
    }

    /// <summary>Takes the next address of a task that is due, unless its file is still in use.</summary>
    private bool Begin([NotNullWhen(true)] out HttpDownloadTaskData? data, [NotNullWhen(true)] out string? savePath, out int attempt)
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
            // A copy: the record may be used for another file before a stopped attempt has ended.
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
            loader.Renew();
            return true;
        }
    }

    /// <summary>Moves a complete file to its place; after a failure the temporary one goes.</summary>
    private static int Place(string path, string savePath, int code)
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
            File.Move(srcFile, tarFile, overwrite: true);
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

    private void End(int attempt, int code)
    {
        lock (gate)
        {
            if (attempt != currentAttempt)
                return;
            m_TaskData!.errorCode = code;
            currentState = code == DownloadErrorCodeDefine.SUCCESS ? DownloadState.Success
                : NextDownloadUrl(peek: true).Length == 0 ? DownloadState.DataProcessingError
                : DownloadState.Ready;
        }
    }

    /// <summary>The address that is due; empty when none is left.</summary>
    private string NextDownloadUrl(bool peek)
    {
        if (nextUrlIndex < 0)
            return "";
        string[] urls = m_TaskData!.downUrls is { Length: > 0 } several ? several : [m_TaskData.downUrl];
        string url = nextUrlIndex < urls.Length ? urls[nextUrlIndex] : "";
        if (!peek)
            nextUrlIndex = nextUrlIndex < urls.Length ? nextUrlIndex + 1 : -1;
        return url ?? "";
    }
}
