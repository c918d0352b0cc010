namespace Plugins.ORVKStageMailSDK;

/// <summary>Downloads many contents at once: splits the ids into ranges and runs each on a thread of its own. Serves one fetch.</summary>
internal sealed class CDNContentHandler : WebRequestOwner
{
    public const int CDNThreadMaxCount = 20;
    public const int MinCDNHandleCountPerThread = 10;

    private readonly object finishLock = new();
    private int finishCount;
    private string[] ids = [];
    private string[] contents = [];

    /// <summary>Blocks until every range is done. An id whose download failed or was empty is not in the result.</summary>
    public Dictionary<string, string> MultipleThreadGetContentFromCDN(List<string> contentIds)
    {
        var result = new Dictionary<string, string>();
        StoreLog.Catch("CDNContentHandler::MultipleThreadGetContentFromCDN err:", () =>
        {
            ids = [.. contentIds.Distinct()];
            contents = new string[ids.Length];
            DownloadRanges();
            for (int i = 0; i < ids.Length; i++)
            {
                if (!string.IsNullOrEmpty(contents[i]))
                    result.Add(ids[i], contents[i]);
            }
        });
        return result;
    }

    /// <summary>The work of one worker; both ends of the range are included.</summary>
    public void DownLoadContentFromCDN((int Begin, int End) rang)
    {
        const string caller = "CDNContentHandler::DownLoadContentFromCDN";
        try
        {
            for (int i = rang.Begin; i >= 0 && i < ids.Length && i <= rang.End && !bClose; i++)
            {
                contents[i] = DownloadContent(ids[i], caller, out bool answered);
                if (answered)
                    StoreLog.Info($"{caller} theContentId:{ids[i]}");
            }
        }
        finally
        {
            ThreadDone();
        }
    }

    public void ThreadDone()
    {
        lock (finishLock)
        {
            finishCount++;
            Monitor.Pulse(finishLock);
        }
    }

    private void DownloadRanges()
    {
        int perRange = MinCDNHandleCountPerThread;
        while (perRange * CDNThreadMaxCount < ids.Length)
            perRange = (int)(perRange * 1.5f);

        finishCount = 0;
        int started = 0;
        try
        {
            for (int begin = 0; begin < ids.Length; begin += perRange)
            {
                (int Begin, int End) range = (begin, Math.Min(begin + perRange, ids.Length) - 1);
                StoreLog.Info($"HttpClient::MultipleThreadGetContentFromCDN thisBegin:{range.Begin} thisEnd:{range.End}");
                // Threads of its own, as they block on the network and the pool grows too slowly to run twenty such at once.
                new Thread(() => DownLoadContentFromCDN(range)) { IsBackground = true, Name = "Mail content" }.Start();
                started++;
            }
        }
        finally
        {
            lock (finishLock)
            {
                while (finishCount < started)
                    Monitor.Wait(finishLock);
            }
        }
    }
}
