using BrennAsset;
using Engine.Application;

namespace QUON.Downloader;

/// <summary>Downloads files one at a time, blocking the calling thread. A failed download deletes its file.</summary>
public class HttpDownloadFile
{
    private const int BUFF_SIZE = 1024;

    private readonly Lock gate = new();

    // Large enough for a whole budget: with 1 KB reads the call overhead would limit the speed.
    private readonly byte[] buffer = new byte[DownloaderManager.InfinitePerReadTimes * BUFF_SIZE];
    private HttpExchange? exchange;
    private FileStream? file;
    private string? path;
    private long position;
    private long remoteLength;
    private bool isFinished;
    private volatile bool isCancelled;
    private volatile int tick;

    // The tick at which the current read budget began, and the bytes read from that budget.
    private int startTick;
    private int budgetUsed;

    /// <summary>Limits reading to <see cref="DownloaderManager.LimitPerReadTimes"/> KB per <see cref="Update"/>.</summary>
    public bool limitSpeed { get; set; }

    /// <summary>Whether frames still renew the read budget. Without them the limit doesn't apply, or an abandoned download would block its file forever.</summary>
    internal Func<bool> HasFrames { get; init; } = static () => true;

    /// <summary>The bytes in the file so far, including a resumed part.</summary>
    public long curPosition => Volatile.Read(ref position);

    /// <summary>Runs one attempt and returns a <see cref="DownloadErrorCodeDefine"/> code.</summary>
    public int Download(HttpDownloadTaskData data)
    {
        ResetCancellation();
        return Run(data);
    }

    /// <summary>Cancels the current attempt. Thread-safe.</summary>
    public void Cancel()
    {
        lock (gate)
        {
            isCancelled = true;
            exchange?.Abort();
        }
    }

    /// <summary>Call every frame: it renews the read budget of a speed-limited download.</summary>
    public void Update() => tick++;

    /// <summary>Closes the connection and the file, and deletes the file if it is incomplete.</summary>
    public void Clear(bool clearFinishFlag)
    {
        HttpExchange? open;
        lock (gate)
            (open, exchange) = (exchange, null);
        open?.Dispose();
        if (file != null)
        {
            file.Dispose();
            file = null;
            if (!isFinished)
                DeleteFile();
        }

        budgetUsed = 0;
        if (!clearFinishFlag)
            return;
        path = null;
        Volatile.Write(ref position, 0);
        isFinished = false;
        remoteLength = 0;
    }

    internal void ResetCancellation()
    {
        lock (gate)
            isCancelled = false;
    }

    internal int Run(HttpDownloadTaskData data)
    {
        Clear(clearFinishFlag: true);
        path = data.downFilePath;
        int code;
        try
        {
            code = SendRequest(data);
            if (code == DownloadErrorCodeDefine.SUCCESS)
                code = Receive(data);
            if (code == DownloadErrorCodeDefine.SUCCESS)
                code = Verify(data);
        }
        catch (Exception e)
        {
            // Unhandled on a worker thread, it would terminate the process.
            Log.Exception(e);
            code = DownloadErrorCodeDefine.UNKNOW_EXCEPTION;
        }

        if (code != DownloadErrorCodeDefine.SUCCESS)
            Clear(clearFinishFlag: true);
        return code;
    }

    private int SendRequest(HttpDownloadTaskData data)
    {
        int code = InitFileStream(data, out long start);
        if (code != DownloadErrorCodeDefine.SUCCESS)
            return code;
        try
        {
            var next = new HttpExchange(data.downUrl);
            lock (gate)
            {
                exchange = next;
                if (isCancelled)
                    return DownloadErrorCodeDefine.CANCEL;
            }

            next.Send(start);
            switch (next.Status)
            {
                case 200:
                    remoteLength = next.Length;
                    // The whole file follows, even if a range was requested.
                    start = 0;
                    file!.SetLength(0);
                    break;
                case 206:
                    remoteLength = data.downSize;
                    break;
                case 304:
                    return DownloadErrorCodeDefine.NOT_FOUND;
                default:
                    return DownloadErrorCodeDefine.HTTP_STATUS_ERROR;
            }
        }
        catch (Exception e) when (e is TransportException or FormatException or NotSupportedException)
        {
            if (isCancelled)
                return DownloadErrorCodeDefine.CANCEL;
            // The cause stays out of e.Message, which is searched for status codes.
            string cause = e.InnerException is HttpRequestException ? $" ({e.GetBaseException().Message})" : "";
            Log.Error($"Download Exception : {e.Message}{cause}  \n url: {Secrets.Mask(data.downUrl)}");
            // NotSupportedException means a non-HTTP scheme, such as mailto.
            return e is NotSupportedException ? DownloadErrorCodeDefine.NETWORK_ERROR : FormartWebException(e);
        }

        Volatile.Write(ref position, start);
        if (remoteLength <= 0 || data.downSize <= 0 || remoteLength == data.downSize)
            return DownloadErrorCodeDefine.SUCCESS;
        Log.Error($"size error ============== {Secrets.Mask(data.downUrl)} === {remoteLength} === {data.downSize}");
        return DownloadErrorCodeDefine.FILE_SIZE_NOT_MATCH;
    }

    private int InitFileStream(HttpDownloadTaskData data, out long startPosition)
    {
        startPosition = 0;
        try
        {
            if (data.resume && File.Exists(path))
            {
                file = Open(FileMode.Open);
                startPosition = file.Length;
                if (startPosition >= data.downSize)
                    return DownloadErrorCodeDefine.LOCAL_FILE_EXCEPTION;
                file.Position = startPosition;
                data.checkHash = true;
                return DownloadErrorCodeDefine.SUCCESS;
            }

            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path!))!);
            file = Open(FileMode.Create);
            return DownloadErrorCodeDefine.SUCCESS;
        }
        catch (Exception e)
        {
            Log.Error($"{path} can't be written: {e.Message}");
            return DownloadErrorCodeDefine.CREATE_FILE_EXCEPTION;
        }
    }

    private int Receive(HttpDownloadTaskData data)
    {
        try
        {
            while (WaitForReadBudget() is > 0 and var maxBytes)
            {
                int count = exchange!.Read(buffer.AsMemory(0, maxBytes));
                if (count == 0)
                {
                    isFinished = remoteLength <= 0 || remoteLength == position;
                    Clear(clearFinishFlag: false);
                    return isFinished ? DownloadErrorCodeDefine.SUCCESS : DownloadErrorCodeDefine.UNKNOW_ERROR;
                }

                if (data.downSize > 0 && position + count > data.downSize)
                {
                    Log.Error($"size not match ============== {Secrets.Mask(data.downUrl)} === expected:{data.downSize} === actual:more");
                    return DownloadErrorCodeDefine.FILE_SIZE_NOT_MATCH;
                }

                file!.Write(buffer, 0, count);
                Volatile.Write(ref position, position + count);
                budgetUsed += count;
                Thread.Sleep(0);
            }

            return DownloadErrorCodeDefine.CANCEL;
        }
        catch (Exception e)
        {
            if (isCancelled)
                return DownloadErrorCodeDefine.CANCEL;
            Log.Error($"{Secrets.Mask(data.downUrl)} was interrupted at byte {position}: {e.Message}");
            return e is HttpIOException { HttpRequestError: HttpRequestError.ResponseEnded } && remoteLength > 0
                ? DownloadErrorCodeDefine.UNKNOW_ERROR
                : DownloadErrorCodeDefine.UNKNOW_EXCEPTION;
        }
    }

    /// <summary>Returns how many bytes may be read now, or 0 when cancelled. Blocks until the next frame when the speed limit is reached.</summary>
    private int WaitForReadBudget()
    {
        while (!isCancelled)
        {
            int budget = BUFF_SIZE * (limitSpeed ? DownloaderManager.LimitPerReadTimes : DownloaderManager.InfinitePerReadTimes);
            if (budgetUsed < budget)
                return Math.Min(budget - budgetUsed, buffer.Length);
            if (limitSpeed && tick == startTick && HasFrames())
                Thread.Sleep(3);
            else
                (startTick, budgetUsed) = (tick, 0);
        }

        return 0;
    }

    private int Verify(HttpDownloadTaskData data)
    {
        if (data.downSize > 0 && position != data.downSize)
        {
            Log.Error($"size not match ============== {Secrets.Mask(data.downUrl)} === expected:{data.downSize} === actual:{position}");
            DeleteFile();
            return DownloadErrorCodeDefine.FILE_SIZE_NOT_MATCH;
        }

        if (!data.checkHash || string.IsNullOrEmpty(data.downHash))
            return DownloadErrorCodeDefine.SUCCESS;
        string hash = HashUtility.FileMD5(path!);
        if (hash == data.downHash)
            return DownloadErrorCodeDefine.SUCCESS;
        Log.Warning($"hash not match ============== {Secrets.Mask(data.downUrl)} === expected:{data.downHash} === actual:{hash}");
        DeleteFile();
        return DownloadErrorCodeDefine.FILE_HASH_NOT_MATCH;
    }

    private static int FormartWebException(Exception e)
    {
        return Mentions("500") ? DownloadErrorCodeDefine.NETWORK_ERROR_500
            : Mentions("401") ? DownloadErrorCodeDefine.NETWORK_ERROR_401
            : Mentions("404") ? DownloadErrorCodeDefine.NETWORK_ERROR_404
            : Mentions("ConnectFailure") ? DownloadErrorCodeDefine.NETWORK_ERROR_CONNECT_FAILURE
            : DownloadErrorCodeDefine.NETWORK_ERROR_EXCEPTION;

        bool Mentions(string text) => e.Message.IndexOf(text, StringComparison.Ordinal) > 0;
    }

    // Unbuffered, so that received bytes can be resumed even after the process is killed.
    private FileStream Open(FileMode mode) => new(path!, mode, FileAccess.Write, FileShare.Read, bufferSize: 0);

    private void DeleteFile()
    {
        try
        {
            if (File.Exists(path))
                File.Delete(path);
        }
        catch (Exception e)
        {
            Log.Warning($"Failed to delete incomplete download file {path}: {e.Message}");
        }
    }
}
