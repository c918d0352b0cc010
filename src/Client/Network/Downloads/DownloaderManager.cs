using System.Collections;
using Engine.Application;
using Engine.Scene;

namespace QUON.Downloader;

/// <summary>
/// Downloads a set of files with up to four workers: add the tasks, call <see cref="Ready"/>, then <see cref="Start"/>.
/// Main thread only, and all callbacks run there. Dispose it to end the worker threads.
/// </summary>
public class DownloaderManager : IDisposable
{
    private const int MAX_THREAD_CNT = 4;
    private const int COMPUTE_RESET_MILLISECONDS = 5000;
    private const int PollsPerCheck = 5;
    private const float RetryDelay = 1;

    /// <summary>The KB that a speed-limited worker may read per frame.</summary>
    public static int LimitPerReadTimes = 100;
    /// <summary>The size of a worker's read buffer in KB, and so the largest single read without a speed limit.</summary>
    public static int InfinitePerReadTimes = 300;

    /// <summary>Invoked when a file completes, and every few frames.</summary>
    public UpdateProgressAction? OnUpdateProgress;
    /// <summary>Invoked once when a run succeeds or fails, but not after <see cref="Stop"/> or <see cref="Dispose"/>.</summary>
    public VOIDDeglate? OnUpdateEnd;
    public LoadFileSuccess? OnLoadFileSuccess;
    public bool computeDownloadSpeed;
    /// <summary>Requests one more round for failed files. A file that runs out of retries clears it, so the run still ends.</summary>
    public bool m_RestartFlag;
    /// <summary>Requests unlimited rounds for failed files. A file that runs out of retries clears it, so the run still ends.</summary>
    public bool m_RetryRepeat;
    /// <summary>In bytes per second.</summary>
    public uint downloadSpeed;

    private readonly List<Downloader> workers = [];
    private readonly LinkedList<DownloaderTaskData> queue = new();
    private readonly OrderedDictionary<string, DownloaderTaskData> failed = [];
    private readonly Dictionary<string, DownloaderTaskData> all = [];
    private StageBehaviour? host;
    private Routine? routine;
    private bool isPaused;
    private int polls;
    private uint totalCount, finishedCount, offsetCount;
    private long totalSize, finishedSize, shownSize, offsetSize;
    private double elapsedMilliseconds, lastMilliseconds;
    private long lastShownSize;
    private float retryTime;

    private DownloaderManager(int threadCnt)
    {
        // Called on worker threads, which see the end of the run a little late.
        Func<bool> hasFrames = () => IsLoading;
        for (int i = 0; i < Math.Clamp(threadCnt, 1, MAX_THREAD_CNT); i++)
            workers.Add(new Downloader(hasFrames));
    }

    public delegate void UpdateProgressAction();

    public delegate void VOIDDeglate(bool complete, int errorCode);

    public delegate void LoadFileSuccess(DownloaderTaskData taskData);

    public bool IsLoading => host != null && routine is { IsRunning: true };

    /// <summary>
    /// Whether the run goes on until all files have arrived, with a pause after each failure. <see cref="OnUpdateEnd"/> is then invoked for each failure, too.
    /// </summary>
    internal bool KeepsTrying { get; set; }

    /// <summary>True during the pause after a failure, and without a network.</summary>
    internal bool IsRetryPending => Time.Real < retryTime;

    public static DownloaderManager Create(int threadCnt) => new(threadCnt);

    /// <summary>
    /// Queues a file. When the save path already has a task, only its flags, callback and user data are replaced.
    /// A file that already exists is not verified, and the callback reports success before this method returns.
    /// </summary>
    /// <param name="downUrl">An HTTP or HTTPS URL.</param>
    /// <param name="saveFilePath">The destination; also identifies the task.</param>
    /// <param name="tmpFileName">Names the partial file in <see cref="Downloader.CachePath"/>; null or empty writes to the destination.</param>
    /// <param name="size">The expected size in bytes; 0 when unknown.</param>
    /// <param name="hash">The expected MD5 in lower-case hex; null or empty skips the check.</param>
    /// <param name="checkHash">Whether to verify the hash. A resumed download is verified regardless.</param>
    /// <param name="resume">Whether to continue a partial file; this needs <paramref name="size"/>.</param>
    /// <param name="onLoadBack">Invoked at most once with the result, on the main thread. Its exceptions are logged.</param>
    /// <param name="userData">Stored in the task for the callback.</param>
    /// <param name="putFirst">Whether the file goes to the front of the queue.</param>
    /// <returns>The task, never null.</returns>
    public DownloaderTaskData AddTaskData(string downUrl, string saveFilePath, string? tmpFileName, uint size, string? hash, bool checkHash, bool resume,
        Action<bool, DownloaderTaskData>? onLoadBack, object? userData, bool putFirst) =>
        Add(downUrl, null, saveFilePath, tmpFileName, size, hash, checkHash, resume, onLoadBack, userData, putFirst);

    /// <summary>Queues a file with several URLs, which are tried in order. Otherwise like the overload with one URL.</summary>
    public DownloaderTaskData AddTaskData(string[] downUrls, string saveFilePath, string? tmpFileName, uint size, string? hash, bool checkHash, bool resume,
        Action<bool, DownloaderTaskData>? onLoadBack, object? userData, bool putFirst) =>
        Add("", downUrls, saveFilePath, tmpFileName, size, hash, checkHash, resume, onLoadBack, userData, putFirst);

    /// <summary>Resets the progress counters and takes the totals from the files that have not arrived yet.</summary>
    public void Ready()
    {
        failed.Clear();
        finishedCount = 0;
        finishedSize = shownSize = 0;
        polls = 0;
        DownloaderTaskData[] left = [.. queue, .. workers.Where(static worker => worker.IsWorking()).Select(static worker => worker.GetTaskData()!)];
        totalCount = (uint)left.Length;
        totalSize = left.Sum(static task => task.downSize);
    }

    /// <summary>
    /// Starts or resumes the run as a coroutine on <paramref name="host"/>. With nothing to download it reports success at once. If the host is destroyed,
    /// the run waits for the next call.
    /// </summary>
    public void Start(StageBehaviour host)
    {
        if (workers.Count == 0)
        {
            End(DownloadErrorCodeDefine.CANCEL);
            return;
        }

        if (queue.Count == 0 && !IsAnyWorking())
        {
            End(DownloadErrorCodeDefine.SUCCESS);
            return;
        }

        if (computeDownloadSpeed)
        {
            downloadSpeed = 0;
            lastShownSize = GetShowDownSize();
            lastMilliseconds = elapsedMilliseconds;
        }

        if (!IsLoading)
        {
            this.host = host;
            host.RestartRoutine(ref routine, Run());
        }

        isPaused = false;
    }

    /// <summary>Cancels the run and drops its tasks.</summary>
    /// <param name="notify">Whether the callbacks of unfinished tasks are invoked with false.</param>
    public void Stop(bool notify)
    {
        EndRoutine();
        List<DownloaderTaskData> unfinished = [.. failed.Values];
        foreach (Downloader worker in workers)
        {
            if (!worker.IsWorking())
                continue;
            // A file that has just arrived is being reported.
            if (worker.GetTaskData() is { result: false } task)
                unfinished.Add(task);
            worker.Stop();
        }

        unfinished.AddRange(queue);
        // Clear the state before invoking callbacks: one may start a new run.
        RemoveAllTasks();
        if (notify)
            unfinished.ForEach(static task => task.SetLoadResult(false));
    }

    /// <summary>Cancels the run without callbacks and shuts the workers down.</summary>
    public void Dispose()
    {
        EndRoutine();
        foreach (Downloader worker in workers)
            worker.Dispose();
        workers.Clear();
        RemoveAllTasks();
        GC.SuppressFinalize(this);
    }

    public DownloaderTaskData? GetDownTaskDataBySavePath(string? savePath) => string.IsNullOrEmpty(savePath) ? null : all.GetValueOrDefault(savePath);

    /// <summary>Moves a queued or failed task to the front of the queue.</summary>
    public void SetFirstDownload(DownloaderTaskData? taskData)
    {
        if (taskData == null || GetDownTaskDataBySavePath(taskData.saveFilePath) != taskData)
            return;
        if (failed.Remove(taskData.saveFilePath) || taskData.QueueNode?.List == queue)
            Enqueue(taskData, first: true);
    }

    /// <summary>Limits each worker to <see cref="LimitPerReadTimes"/> KB per frame.</summary>
    public void SetLimitSpeed(bool limitSpeed)
    {
        foreach (Downloader worker in workers)
            worker.SetLimitSpeed(limitSpeed);
    }

    /// <summary>Adds files that were downloaded before this run to both the progress and the totals.</summary>
    public void SetOffset(uint offsetCount, long offsetSize) => (this.offsetCount, this.offsetSize) = (offsetCount, offsetSize);

    public void RestartIfWhenFail(bool restart) => m_RestartFlag = restart;

    public void SetRetryRepeat(bool retry) => m_RetryRepeat = retry;

    /// <summary>Starts no new files; downloads in progress continue.</summary>
    public void PauseDownload() => isPaused = true;

    public void ResumeDownload() => isPaused = false;

    /// <summary>The downloaded bytes for a progress bar; never decreases during a run.</summary>
    public long GetShowDownSize() => shownSize + offsetSize;

    public uint GetCurLoadCount() => finishedCount + offsetCount;

    public uint GetTotalDownCount() => totalCount + offsetCount;

    public long GetTotalDownSize() => totalSize + offsetSize;

    /// <summary>In bytes per second.</summary>
    public uint GetDownloadSpeed() => downloadSpeed;

    private DownloaderTaskData Add(string url, string[]? urls, string savePath, string? tmpFileName, uint size, string? hash, bool checkHash, bool resume,
        Action<bool, DownloaderTaskData>? onLoadBack, object? userData, bool putFirst)
    {
        bool fileExists = File.Exists(savePath) && !Downloader.IsWriting(savePath);
        bool isKnown = all.TryGetValue(savePath, out DownloaderTaskData? task);
        if (task == null)
        {
            task = new DownloaderTaskData(url, size, savePath, tmpFileName, resume) { downUrls = urls, downHash = hash };
            all.Add(savePath, task);
        }

        task.checkHash = checkHash;
        task.resume = resume;
        task.userData = userData;
        task.onLoadCallBack = onLoadBack;
        if (fileExists)
        {
            task.SetLoadResult(true);
        }
        else if (!isKnown || task.result)
        {
            // The task is new, or its file was downloaded earlier in this run and has been deleted since.
            task.result = false;
            Enqueue(task, putFirst);
            if (IsLoading)
            {
                totalCount++;
                totalSize += size;
            }
        }
        else if (failed.Remove(savePath) || (putFirst && task.QueueNode?.List == queue))
        {
            Enqueue(task, putFirst);
        }

        return task;
    }

    /// <summary>Adds or moves a task to the front or the end of the queue.</summary>
    private void Enqueue(DownloaderTaskData task, bool first)
    {
        task.QueueNode ??= new LinkedListNode<DownloaderTaskData>(task);
        task.QueueNode.List?.Remove(task.QueueNode);
        if (first)
            queue.AddFirst(task.QueueNode);
        else
            queue.AddLast(task.QueueNode);
    }

    private bool IsAnyWorking()
    {
        foreach (Downloader worker in workers)
        {
            if (worker.IsWorking())
                return true;
        }

        return false;
    }

    private void EndRoutine()
    {
        if (host != null)
            host.StopRoutine(routine);
        host = null;
        routine = null;
    }

    private void RemoveAllTasks()
    {
        failed.Clear();
        queue.Clear();
        all.Clear();
    }

    private IEnumerator Run()
    {
        while (true)
        {
            // A coroutine that a callback has stopped ends at this yield.
            yield return null;
            if (all.Count == 0)
                continue;
            if (queue.Count == 0 && !IsAnyWorking())
            {
                UpdateUIProgress();
                yield return null;
                DownloadResEnd();
            }
            else if (polls % PollsPerCheck == 0 && Device.Reachability == Reachability.None)
            {
                if (KeepsTrying)
                    retryTime = Time.Real + RetryDelay;
                else
                    End(DownloadErrorCodeDefine.NOT_FOUND);
            }
            else
            {
                PollWorkers();
            }
        }
    }

    /// <summary>Collects each worker's result, retries failures and assigns the next files.</summary>
    private void PollWorkers()
    {
        Routine? run = routine;
        bool hasProgressed = polls % PollsPerCheck == 0;
        long running = 0;
        elapsedMilliseconds += Time.UnscaledDelta * 1000.0;
        for (int i = 0; i < workers.Count; i++)
        {
            Downloader worker = workers[i];
            worker.Update();
            switch (worker.state)
            {
                case Downloader.DownloadState.None:
                    AssignNext(worker);
                    break;
                case Downloader.DownloadState.Ing:
                    uint size = worker.GetDownSize();
                    worker.GetTaskData()!.curDownSize = size;
                    running += size;
                    break;
                case Downloader.DownloadState.Success:
                    DownloaderTaskData task = worker.GetTaskData()!;
                    finishedSize += task.downSize;
                    finishedCount++;
                    hasProgressed = true;
                    FileDownLoaded(task, complete: true);
                    if (routine != run)
                        return;
                    AssignNext(worker);
                    break;
                case Downloader.DownloadState.DataProcessingError when worker.IsNeedReTry():
                    worker.ReTry();
                    break;
                case Downloader.DownloadState.DataProcessingError when KeepsTrying:
                    worker.ClearState();
                    RetryLater(worker.GetTaskData()!);
                    if (routine != run)
                        return;
                    break;
                case Downloader.DownloadState.DataProcessingError:
                    worker.ClearState();
                    FileDownLoaded(worker.GetTaskData(), complete: false);
                    m_RestartFlag = m_RetryRepeat = false;
                    DownloadResEnd();
                    return;
            }
        }

        // Files of unknown size are missing in the total, and a server may send more than expected.
        long done = finishedSize + running;
        shownSize = Math.Max(shownSize, totalSize > 0 ? Math.Min(done, totalSize) : done);
        if (hasProgressed)
            UpdateUIProgress();
        polls++;
    }

    private void AssignNext(Downloader worker)
    {
        if (isPaused || IsRetryPending || queue.First is not { } next)
        {
            worker.ClearState();
            return;
        }

        queue.Remove(next);
        worker.Download(next.Value);
    }

    /// <summary>Queues a failed file again. Each time it lets one more file go first, so that one which the server lacks doesn't block the others.</summary>
    private void RetryLater(DownloaderTaskData task)
    {
        Log.Warning($"====>>> download {Secrets.Mask(task.downUrl)} failed! failTCount:{task.Failures}");
        retryTime = Time.Real + RetryDelay;
        LinkedListNode<DownloaderTaskData>? next = queue.First;
        for (int i = task.Failures++; i >= 0 && next != null; i--)
            next = next.Next;
        if (next == null)
            queue.AddLast(task.QueueNode!);
        else
            queue.AddBefore(next, task.QueueNode!);
        Report(task.errorCode);
    }

    private void FileDownLoaded(DownloaderTaskData? task, bool complete)
    {
        if (task == null)
            return;
        if (complete)
        {
            failed.Remove(task.saveFilePath);
            // The callback may stop the run, which reports all tasks without a result as failed.
            task.result = true;
            Callbacks.Run(ref OnLoadFileSuccess, task, static (callback, task) => callback(task));
            task.SetLoadResult(true);
            return;
        }

        string again = failed.ContainsKey(task.saveFilePath) ? " again" : "";
        Log.Warning($"====>>> download {Secrets.Mask(task.downUrl)} failed{again}! failTCount:{failed.Count}");
        failed[task.saveFilePath] = task;
    }

    /// <summary>Ends the run with success or failure, or requeues the failed files when a restart is requested.</summary>
    private void DownloadResEnd()
    {
        if (failed.Count == 0 || m_RetryRepeat || m_RestartFlag)
        {
            m_RestartFlag = false;
            foreach (DownloaderTaskData task in failed.Values)
                Enqueue(task, first: false);
            failed.Clear();
            if (queue.Count > 0)
                Log.Error($"保底重试 {queue.Count}");
            Start(host!);
            return;
        }

        Log.Error($"下载失败 {failed.Count}");
        int code = failed.Values.FirstOrDefault(static task => task.errorCode != 0)?.errorCode ?? 0;
        Stop(notify: true);
        if (code == 0)
            code = Device.Reachability != Reachability.None ? DownloadErrorCodeDefine.NOT_FOUND : DownloadErrorCodeDefine.NETWORK_ERROR;
        Report(code);
    }

    private void End(int code)
    {
        Stop(notify: code != DownloadErrorCodeDefine.SUCCESS);
        Report(code);
    }

    private void Report(int code) =>
        Callbacks.Run(ref OnUpdateEnd, code, static (callback, code) => callback(code == DownloadErrorCodeDefine.SUCCESS, code));

    private void UpdateUIProgress()
    {
        if (OnUpdateProgress == null)
            return;
        ComputeDownloadSpeed();
        Callbacks.Run(ref OnUpdateProgress, 0, static (callback, _) => callback());
    }

    private void ComputeDownloadSpeed()
    {
        long now = (long)elapsedMilliseconds, since = now - (long)lastMilliseconds;
        if (!computeDownloadSpeed || since == 0)
            return;
        long shown = GetShowDownSize();
        downloadSpeed = (uint)((shown - lastShownSize) * 1000 / since);
        if (now >= COMPUTE_RESET_MILLISECONDS)
            (lastShownSize, lastMilliseconds) = (shown, now);
    }
}
