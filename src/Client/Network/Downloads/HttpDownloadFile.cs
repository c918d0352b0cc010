using BrennAsset;
using Engine.Application;

namespace QUON.Downloader;

/// <summary>Downloads one file after the other, each on the caller's thread. Whatever fails leaves no file behind.</summary>
public class HttpDownloadFile
{
    private const int BUFF_SIZE = 1024;

    private readonly Lock gate = new();

    // A whole budget at once: a thousand reads for a megabyte would cost more than the network.
    private readonly byte[] buffer = new byte[DownloaderManager.InfinitePerReadTimes * BUFF_SIZE];
    private HttpExchange? exchange;
    private FileStream? file;
    private string? path;
    private long position;
    private long remoteLength;
    private bool isFinished;
    private volatile bool isCancelled;
    private volatile int tick;

    // What was read since this tick.
    private int startTick;
    private int taken;

    /// <summary>Whether only so much is read in each frame.</summary>
    public bool limitSpeed { get; set; }

    /// <summary>How much of the file is there, with the part that was there before.</summary>
    public long curPosition => Volatile.Read(ref position);

    /// <summary>Runs one attempt and gives its code, see <see cref="DownloadErrorCodeDefine"/>.</summary>
    public int Download(HttpDownloadTaskData data)
    {
        Renew();
        return Run(data);
    }

    /// <summary>Ends the attempt under way. Any thread may do so.</summary>
    public void Cancel()
    {
        lock (gate)
        {
            isCancelled = true;
            exchange?.Abort();
        }
    }

    /// <summary>A frame has passed.</summary>
    public void Update() => tick++;

    /// <summary>Closes all; an unfinished file goes.</summary>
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

        taken = 0;
        if (!clearFinishFlag)
            return;
        path = null;
        Volatile.Write(ref position, 0);
        isFinished = false;
        remoteLength = 0;
    }

    /// <summary>Forgets an earlier cancelling.</summary>
    internal void Renew()
    {
        lock (gate)
            isCancelled = false;
    }

    internal int Run(HttpDownloadTaskData data)
    {
        Clear(true);
        path = data.downFilePath;
        int code;
        try
        {
            code = Ask(data);
            if (code == DownloadErrorCodeDefine.SUCCESS)
                code = Receive(data);
            if (code == DownloadErrorCodeDefine.SUCCESS)
                code = Check(data);
        }
        catch (Exception e)
        {
            // Of a worker's thread, it would end the whole program.
            Log.Exception(e);
            code = DownloadErrorCodeDefine.UNKNOW_EXCEPTION;
        }

        if (code != DownloadErrorCodeDefine.SUCCESS)
            Clear(true);
        return code;
    }

    private int Ask(HttpDownloadTaskData data)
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
                    // The server knows no ranges: the file comes from its first byte.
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
            Log.Error($"Download Exception : {e.Message}{cause}  \n url: {data.downUrl}");
            // Not supported is what no web server answers, a mail address for example.
            return e is NotSupportedException ? DownloadErrorCodeDefine.NETWORK_ERROR : FormartWebException(e);
        }

        Volatile.Write(ref position, start);
        if (remoteLength <= 0 || data.downSize <= 0 || remoteLength == data.downSize)
            return DownloadErrorCodeDefine.SUCCESS;
        Log.Error($"size error ============== {data.downUrl} === {remoteLength} === {data.downSize}");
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
            while (Allowance() is > 0 and var most)
            {
                int count = exchange!.Read(buffer.AsMemory(0, most));
                if (count == 0)
                {
                    isFinished = remoteLength <= 0 || remoteLength == position;
                    Clear(false);
                    return isFinished ? DownloadErrorCodeDefine.SUCCESS : DownloadErrorCodeDefine.UNKNOW_ERROR;
                }

                file!.Write(buffer, 0, count);
                Volatile.Write(ref position, position + count);
                taken += count;
                Thread.Sleep(0);
            }

            return DownloadErrorCodeDefine.CANCEL;
        }
        catch (Exception e)
        {
            if (isCancelled)
                return DownloadErrorCodeDefine.CANCEL;
            Log.Error($"{data.downUrl} broke off at {position}: {e.Message}");
            return e is HttpIOException { HttpRequestError: HttpRequestError.ResponseEnded } && remoteLength > 0
                ? DownloadErrorCodeDefine.UNKNOW_ERROR
                : DownloadErrorCodeDefine.UNKNOW_EXCEPTION;
        }
    }

    /// <summary>How many bytes may be read now; none when cancelled. With the limit on it waits for the next frame.</summary>
    private int Allowance()
    {
        while (!isCancelled)
        {
            int budget = BUFF_SIZE * (limitSpeed ? DownloaderManager.LimitPerReadTimes : DownloaderManager.InfinitePerReadTimes);
            if (taken < budget)
                return Math.Min(budget - taken, buffer.Length);
            if (limitSpeed && tick == startTick)
                Thread.Sleep(3);
            else
                (startTick, taken) = (tick, 0);
        }

        return 0;
    }

    private int Check(HttpDownloadTaskData data)
    {
        if (data.downSize > 0 && position != data.downSize)
        {
            Log.Error($"size not match ============== {data.downUrl} === expected:{data.downSize} === actual:{position}");
            DeleteFile();
            return DownloadErrorCodeDefine.FILE_SIZE_NOT_MATCH;
        }

        if (!data.checkHash || string.IsNullOrEmpty(data.downHash))
            return DownloadErrorCodeDefine.SUCCESS;
        string hash = HashUtility.FileMD5(path!);
        if (hash == data.downHash)
            return DownloadErrorCodeDefine.SUCCESS;
        Log.Warning($"hash not match ============== {data.downUrl} === expected:{data.downHash} === actual:{hash}");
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

    // Unbuffered: what was received is in the file even when the program is killed.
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
