using System.Collections;
using Engine.Application;
using Engine.Scene;

namespace QUON.Downloader;

/// <summary>Downloads a set of files with up to four workers, and ends with one word about all of them.</summary>
public class DownloaderManager : IDisposable
{
    private const int MAX_THREAD_CNT = 4;
    private const int COMPUTE_RESET_MILLISECONDS = 5000;
    private const int PassesPerLook = 5;

    /// <summary>How many KB a worker may read in a frame when its speed is limited.</summary>
    public static int LimitPerReadTimes = 100;
    /// <summary>How many KB a worker reads between two looks at the clock when it is not.</summary>
    public static int InfinitePerReadTimes = 300;

    /// <summary>Called when a file has arrived, and every few frames.</summary>
    public UpdateProgressAction? OnUpdateProgress;
    /// <summary>Called once at the end of a run, unless its owner stopped it.</summary>
    public VOIDDeglate? OnUpdateEnd;
    public LoadFileSuccess? OnLoadFileSuccess;
    public bool computeDownloadSpeed;
    /// <summary>Asks for one more round with the files that failed. One that fails for good clears it first, and so ends the run all the same.</summary>
    public bool m_RestartFlag;
    /// <summary>The same for any number of rounds.</summary>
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
    private int passes;
    private uint totalCount, finishedCount, offsetCount;
    private long totalSize, finishedSize, shownSize, offsetSize;
    private double elapsedMilliseconds, lastMilliseconds;
    private long lastShownSize;

    private DownloaderManager(int threadCnt)
    {
        for (int i = 0; i < Math.Min(threadCnt, MAX_THREAD_CNT); i++)
            workers.Add(new Downloader());
    }

    public delegate void UpdateProgressAction();

    public delegate void VOIDDeglate(bool complete, int errorCode);

    public delegate void LoadFileSuccess(DownloaderTaskData taskData);

    public bool IsLoading => host != null && routine is { IsRunning: true };

    public static DownloaderManager Create(int threadCnt) => new(threadCnt);

    /// <summary>Adds the file that goes to a path, or changes what is wanted of it. One that exists already is accepted as it is.</summary>
    public DownloaderTaskData AddTaskData(string downUrl, string saveFilePath, string? tmpFileName, uint size, string? hash, bool checkHash, bool resume,
        Action<bool, DownloaderTaskData>? onLoadBack, object? userData, bool putFirst) =>
        Add(downUrl, null, saveFilePath, tmpFileName, size, hash, checkHash, resume, onLoadBack, userData, putFirst);

    /// <summary>The same with addresses that are tried in turn.</summary>
    public DownloaderTaskData AddTaskData(string[] downUrls, string saveFilePath, string? tmpFileName, uint size, string? hash, bool checkHash, bool resume,
        Action<bool, DownloaderTaskData>? onLoadBack, object? userData, bool putFirst) =>
        Add("", downUrls, saveFilePath, tmpFileName, size, hash, checkHash, resume, onLoadBack, userData, putFirst);

    /// <summary>Sets the counters to what is queued now.</summary>
    public void Ready()
    {
        failed.Clear();
        finishedCount = 0;
        finishedSize = shownSize = 0;
        passes = 0;
        totalCount = (uint)queue.Count;
        totalSize = queue.Sum(static task => task.downSize);
    }

    /// <summary>Begins to download, or goes on, with a component that lives as long as the run.</summary>
    public void Start(StageBehaviour host)
    {
        if (queue.Count == 0 && !IsAnyWorking())
        {
            Stop(false);
            OnUpdateEnd?.Invoke(true, DownloadErrorCodeDefine.SUCCESS);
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

    /// <summary>Ends the run at once; its records go back to the pool.</summary>
    /// <param name="notify">Whether the tasks that have not arrived are told so.</param>
    public void Stop(bool notify)
    {
        EndRoutine();
        List<DownloaderTaskData> missing = [.. failed.Values];
        foreach (Downloader worker in workers)
        {
            if (!worker.IsWorking())
                continue;
            missing.Add(worker.GetTaskData()!);
            worker.Stop();
        }

        missing.AddRange(queue);
        // All is put away before anybody is told: a callback may begin something new.
        DownloaderTaskData[] records = TakeAll();
        if (notify)
        {
            foreach (DownloaderTaskData task in missing)
                task.SetLoadResult(false);
        }

        Array.ForEach(records, DownloaderTaskData.Recycle);
    }

    /// <summary>Ends the run and the workers, for good.</summary>
    public void Dispose()
    {
        EndRoutine();
        foreach (Downloader worker in workers)
            worker.Dispose();
        workers.Clear();
        Array.ForEach(TakeAll(), DownloaderTaskData.Recycle);
        GC.SuppressFinalize(this);
    }

    public DownloaderTaskData? GetDownTaskDataBySavePath(string? savePath) => string.IsNullOrEmpty(savePath) ? null : all.GetValueOrDefault(savePath);

    /// <summary>Makes a file that waits, or has failed, the next one.</summary>
    public void SetFirstDownload(DownloaderTaskData? taskData)
    {
        if (taskData == null)
            return;
        if (failed.Remove(taskData.saveFilePath) || taskData.Waiting?.List == queue)
            Enqueue(taskData, first: true);
    }

    /// <summary>Moves a waiting file to the end of the queue.</summary>
    internal void SetLastDownload(string savePath)
    {
        if (all.TryGetValue(savePath, out DownloaderTaskData? task) && task.Waiting?.List == queue)
            Enqueue(task, first: false);
    }

    /// <summary>Whether each worker reads only so much in a frame.</summary>
    public void SetLimitSpeed(bool limitSpeed)
    {
        foreach (Downloader worker in workers)
            worker.SetLimitSpeed(limitSpeed);
    }

    /// <summary>What was there before the run and counts as done.</summary>
    public void SetOffset(uint offsetCount, long offsetSize) => (this.offsetCount, this.offsetSize) = (offsetCount, offsetSize);

    public void RestartIfWhenFail(bool restart) => m_RestartFlag = restart;

    public void SetRetryRepeat(bool retry) => m_RetryRepeat = retry;

    /// <summary>Lets the workers end what they do and gives them nothing new.</summary>
    public void PauseDownload() => isPaused = true;

    public void ResumeDownload() => isPaused = false;

    /// <summary>The bytes to be shown as done; never fewer than before.</summary>
    public long GetShowDownSize() => shownSize + offsetSize;

    public uint GetCurLoadCount() => finishedCount + offsetCount;

    public uint GetTotalDownCount() => totalCount + offsetCount;

    public long GetTotalDownSize() => totalSize + offsetSize;

    /// <summary>In bytes per second.</summary>
    public uint GetDownloadSpeed() => downloadSpeed;

    private DownloaderTaskData Add(string url, string[]? urls, string savePath, string? tmpFileName, uint size, string? hash, bool checkHash, bool resume,
        Action<bool, DownloaderTaskData>? onLoadBack, object? userData, bool putFirst)
    {
        bool isThere = File.Exists(savePath);
        bool isKnown = all.TryGetValue(savePath, out DownloaderTaskData? task);
        if (task == null)
        {
            task = DownloaderTaskData.Rent();
            (task.downUrl, task.downUrls, task.saveFilePath, task.tmpFileName) = (url, urls, savePath, tmpFileName);
            (task.downSize, task.downHash) = (size, hash);
            all.Add(savePath, task);
        }

        (task.checkHash, task.resume) = (checkHash, resume);
        (task.userData, task.onLoadCallBack) = (userData, onLoadBack);
        if (isThere)
        {
            task.SetLoadResult(true);
        }
        else if (!isKnown || task.result)
        {
            // One that arrived earlier in this run is gone again.
            task.result = false;
            Enqueue(task, putFirst);
            if (IsLoading)
            {
                totalCount++;
                totalSize += size;
            }
        }
        else if (failed.Remove(savePath) || (putFirst && task.Waiting?.List == queue))
        {
            Enqueue(task, putFirst);
        }

        return task;
    }

    /// <summary>Puts a task at an end of the queue, wherever it stands now.</summary>
    private void Enqueue(DownloaderTaskData task, bool first)
    {
        task.Waiting ??= new LinkedListNode<DownloaderTaskData>(task);
        task.Waiting.List?.Remove(task.Waiting);
        if (first)
            queue.AddFirst(task.Waiting);
        else
            queue.AddLast(task.Waiting);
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

    private DownloaderTaskData[] TakeAll()
    {
        DownloaderTaskData[] records = [.. all.Values];
        failed.Clear();
        queue.Clear();
        all.Clear();
        return records;
    }

    private IEnumerator Run()
    {
        while (true)
        {
            // Also the end of a run that was stopped in the meantime, by a callback for example.
            yield return null;
            if (all.Count == 0)
                continue;
            if (queue.Count == 0 && !IsAnyWorking())
            {
                UpdateUIProgress();
                yield return null;
                DownloadResEnd();
            }
            else if (passes % PassesPerLook == 0 && Device.Reachability == Reachability.None)
            {
                Stop(true);
                OnUpdateEnd?.Invoke(false, DownloadErrorCodeDefine.NOT_FOUND);
            }
            else
            {
                Pass();
            }
        }
    }

    /// <summary>Looks at every worker: takes what it has done and gives it the next file.</summary>
    private void Pass()
    {
        Routine? run = routine;
        bool hasProgressed = passes % PassesPerLook == 0;
        long running = 0;
        elapsedMilliseconds += Time.UnscaledDelta * 1000.0;
        for (int i = 0; i < workers.Count; i++)
        {
            Downloader worker = workers[i];
            worker.Update();
            switch (worker.state)
            {
                case Downloader.DownloadState.None:
                    GiveNext(worker);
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
                    FileDownLoaded(task, true);
                    if (routine != run)
                        return;
                    GiveNext(worker);
                    break;
                case Downloader.DownloadState.DataProcessingError when worker.IsNeedReTry():
                    worker.ReTry();
                    break;
                case Downloader.DownloadState.DataProcessingError:
                    worker.ClearState();
                    FileDownLoaded(worker.GetTaskData(), false);
                    m_RestartFlag = m_RetryRepeat = false;
                    DownloadResEnd();
                    return;
            }
        }

        shownSize = Math.Max(shownSize, finishedSize + running);
        if (hasProgressed)
            UpdateUIProgress();
        passes++;
    }

    private void GiveNext(Downloader worker)
    {
        if (isPaused || queue.First is not { } next)
        {
            worker.ClearState();
            return;
        }

        queue.Remove(next);
        worker.Download(next.Value);
    }

    private void FileDownLoaded(DownloaderTaskData? task, bool complete)
    {
        if (task == null)
            return;
        if (complete)
        {
            failed.Remove(task.saveFilePath);
            try
            {
                OnLoadFileSuccess?.Invoke(task);
            }
            catch (Exception e)
            {
                // An error of the owner's must not end the run without a word.
                Log.Exception(e);
            }

            task.SetLoadResult(true);
            return;
        }

        string again = failed.ContainsKey(task.saveFilePath) ? " again" : "";
        Log.Warning($"====>>> download {task.downUrl} failed{again}! failTCount:{failed.Count}");
        failed[task.saveFilePath] = task;
    }

    /// <summary>All are done: begins again with those that failed, or ends the run.</summary>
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
        Stop(true);
        if (code == 0)
            code = Device.Reachability != Reachability.None ? DownloadErrorCodeDefine.NOT_FOUND : DownloadErrorCodeDefine.NETWORK_ERROR;
        OnUpdateEnd?.Invoke(false, code);
    }

    private void UpdateUIProgress()
    {
        if (OnUpdateProgress == null)
            return;
        ComputeDownloadSpeed();
        try
        {
            OnUpdateProgress();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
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
