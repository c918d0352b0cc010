using Engine.Application;
using Engine.Web;
using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>Pings the hosts of some URLs and stores their latencies, by which <see cref="GameVersion"/> later picks the fastest server.</summary>
public class PingDomainOperation : AsyncOperationBase
{
    private readonly List<PingDomain> pings = [];
    private readonly HashSet<PingDomain> finishedPings = [];
    private ESteps steps;

    public PingDomainOperation(IReadOnlyCollection<string>? domains)
    {
        string[] urls = [.. (domains ?? []).Distinct()];
        foreach (string url in urls)
            pings.Add(new PingDomain(url));
        if (urls.Length > 0)
            Log.Info($"[HOTUPDATE] PingDomainOperation domains:{string.Join(",", urls)}");
    }

    private enum ESteps
    {
        None = 0,
        Ping = 1,
    }

    internal override void InternalOnStart()
    {
        Log.Info($"{CommonDefine.HOTUPDATE} PingDomainOperation, InternalOnStart");
        if (pings.Count > 0)
            steps = ESteps.Ping;
        else
            Status = EOperationStatus.Succeed;
    }

    internal override void InternalOnUpdate()
    {
        if (steps != ESteps.Ping)
            return;
        foreach (PingDomain ping in pings)
        {
            if (ping.CheckPing() && finishedPings.Add(ping))
                Report(ping);
        }

        if (finishedPings.Count < pings.Count)
            return;
        Log.Info($"[HOTUPDATE] PingDomainOperation ping result:{Json.Write(pings)}");
        steps = ESteps.None;
        Status = EOperationStatus.Succeed;
    }

    private static void Report(PingDomain ping)
    {
        if (ping.result)
            SDKBIBridge.SendBIEvent(SDKBIBridge.LaunchPingSuccess, new() { ["domain"] = ping.BaseAddress, ["costTime"] = ping.time * 1000 });
        else
            SDKBIBridge.SendBIEvent(SDKBIBridge.LaunchPingFailed, new() { ["domain"] = ping.BaseAddress });
        GameVersion.SetDomainPing(new() { baseAddress = ping.BaseAddress, pingSuccess = ping.result, time = ping.time });
    }

    /// <summary>Measures one host with three consecutive pings.</summary>
    public class PingDomain(string url)
    {
        /// <summary>The seconds after which a ping counts as failed.</summary>
        public const int TIME_OUT = 10;
        /// <summary>The latency in seconds that a failed ping contributes to the average.</summary>
        public const int PENALTY = 20;
        public const int MAX_PING_CNT = 3;

        public string BaseAddress = "";
        public int failureCnt;
        public bool finished;
        public string FullUrl = url;
        /// <summary>The IP address that answered the last successful ping.</summary>
        public string Ip = "";
        public int pingCnt;
        public bool result;
        public float startTime = -1;
        public int successCnt;
        /// <summary>The average latency in seconds, including the penalties for failures.</summary>
        public float time = float.MaxValue;
        public float totalLatency;

        private Ping? pingInst;

        /// <summary>Advances the measurement; call it once per frame. True once the result is final.</summary>
        public bool CheckPing()
        {
            if (finished)
                return true;
            if (pingInst == null && (pingCnt >= MAX_PING_CNT || !StartPing()))
                return Finish();
            Poll(pingInst!);
            return false;
        }

        /// <summary>Sends the next ping. False if the URL has no host.</summary>
        private bool StartPing()
        {
            pingCnt++;
            if (BaseAddress.Length == 0)
                BaseAddress = UrlUtils.ExtractBaseAddress(FullUrl);
            if (BaseAddress.Length == 0)
            {
                Log.Error($"BaseAddress is null,FullUrl:{FullUrl}");
                return false;
            }

            pingInst = Ping.Start(BaseAddress);
            Log.Info($"PingDomain start: {FullUrl} {BaseAddress} ");
            startTime = Time.UnscaledNow;
            return true;
        }

        private void Poll(Ping ping)
        {
            float elapsed = Time.UnscaledNow - startTime;
            if (ping.IsDone && ping.Milliseconds >= 0)
            {
                successCnt++;
                Log.Info($"Ping successful，BaseAddress:{BaseAddress},latency: {elapsed} s");
                totalLatency += elapsed;
                Ip = ping.Address;
            }
            else if (ping.IsDone || (startTime > 0 && elapsed > TIME_OUT))
            {
                failureCnt++;
                Log.Error($"Ping {(ping.IsDone ? "failed" : "timed out")}.BaseAddress:{BaseAddress}");
            }
            else
            {
                return;
            }

            pingInst = null;
        }

        private bool Finish()
        {
            result = successCnt > 0;
            if (result)
                time = (totalLatency + failureCnt * PENALTY) / (successCnt + failureCnt);
            return finished = true;
        }
    }
}
