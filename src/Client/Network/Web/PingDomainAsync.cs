using Engine.Application;
using Engine.Web;

/// <summary>Pings the candidate service domains and remembers the first one that replies.</summary>
public static class PingDomainAsync
{
    private const int TIME_OUT = 12000;

    private static readonly Dictionary<string, PingResult> s_PingResultDictionary = [];
    private static PingResult? thisLaunchBestDomain;

    static PingDomainAsync() => App.Ended += static () =>
    {
        s_PingResultDictionary.Clear();
        thisLaunchBestDomain = null;
    };

    public enum EPingResult
    {
        /// <summary>In progress or not started.</summary>
        Unknown,
        Timeout,
        Success,
        Error,
    }

    private static string CACHE_DOMAIN_KEY => "DOMAIN_KEY" + App.Version;

    /// <summary>Discards earlier results and pings each domain until it replies, up to <paramref name="tryCount"/> times.</summary>
    public static void PingDomainList(List<string>? domainList, int tryCount = 3)
    {
        if (domainList == null)
            return;
        s_PingResultDictionary.Clear();
        foreach (string domain in domainList)
            Begin(domain, tryCount);
    }

    /// <summary>The first domain that replied since launch; null until one has.</summary>
    public static PingResult? GetBestDomain() => thisLaunchBestDomain;

    /// <summary>True while no domain has replied and at least one has attempts left.</summary>
    public static bool IfNeedWaitPing()
    {
        bool isAnyLeft = false;
        foreach (PingResult result in s_PingResultDictionary.Values)
        {
            if (result.Status == EPingResult.Success)
                return false;
            isAnyLeft |= result.TryCount > 0;
        }

        return isAnyLeft;
    }

    /// <summary>The best domain saved by this or an earlier launch of the same app version; empty when there is none.</summary>
    public static string GetCacheBestDomain() => Preferences.GetText(CACHE_DOMAIN_KEY);

    private static void Begin(string domainName, int tryCount)
    {
        if (string.IsNullOrEmpty(domainName))
            return;
        if (!s_PingResultDictionary.TryGetValue(domainName, out PingResult? result))
            s_PingResultDictionary.Add(domainName, result = new PingResult { DomainName = domainName, CallBack = Finish });
        else if (result.Status == EPingResult.Unknown)
            return;
        result.Status = EPingResult.Unknown;
        result.TryCount = tryCount;
        PingWithRetries(result).Forget();
    }

    private static async Task PingWithRetries(PingResult result)
    {
        do
        {
            result.TryCount--;
            try
            {
                result.CostTime = await Measure(result.DomainName);
                result.Status = result.CostTime >= 1 ? EPingResult.Success : EPingResult.Timeout;
            }
            catch (Exception e)
            {
                Log.Exception(e);
                result.Status = EPingResult.Error;
            }
        }
        while (result.Status != EPingResult.Success && result.TryCount > 0);

        result.InvokeCallback(result);
    }

    /// <summary>The round-trip time in milliseconds; -1 on timeout.</summary>
    private static async Task<int> Measure(string host)
    {
        Ping ping = Ping.Start(host);
        float start = Time.Now;
        Log.Info($"ping startTime{start}");
        await Await.Until(() => ping.IsDone || Time.Now - start > TIME_OUT / 1000f);
        if (ping.IsDone)
            return ping.Milliseconds;
        Log.Info($"ping endTime{Time.Now}");
        return -1;
    }

    private static void Finish(PingResult result)
    {
        var payload = new Dictionary<string, object> { ["domain"] = result.DomainName };
        if (result.Status != EPingResult.Success)
        {
            SDKBIBridge.SendEvent(SDKBIBridge.LaunchPingFailed, Json.Write(payload, JsonStyle.Members));
            return;
        }

        if (thisLaunchBestDomain == null)
        {
            thisLaunchBestDomain = result;
            Preferences.SetText(CACHE_DOMAIN_KEY, result.DomainName);
            Callbacks.Run(Preferences.Save);
        }

        payload["costTime"] = result.CostTime;
        SDKBIBridge.SendEvent(SDKBIBridge.LaunchPingSuccess, Json.Write(payload, JsonStyle.Members));
    }

    /// <summary>The ping state of one domain.</summary>
    public class PingResult
    {
        public EPingResult Status;
        /// <summary>In milliseconds.</summary>
        public double CostTime;
        public string DomainName = "";
        /// <summary>How many attempts are left after the current one.</summary>
        public int TryCount;
        public Action<PingResult>? CallBack;

        /// <summary>Invokes and clears the callback.</summary>
        public void InvokeCallback(PingResult result) => Callbacks.RunOnce(ref CallBack, result);
    }
}
