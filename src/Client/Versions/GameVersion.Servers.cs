using Engine.Application;

namespace QUON.Common;

// Server selection by the lowest ping latency.
public sealed partial class GameVersion
{
    private Dictionary<string, DomainPingLatency>? domainPingLengcy;
    private ServerInfo? loginServerInfo;

    /// <summary>The URL of the version service with the lowest latency; without ping results, each listed URL in turn.</summary>
    public static string GetWebServerUrl()
    {
        var reached = new List<DomainPingLatency>();
        foreach (string url in Instance.serverlistConfig?.DomainList ?? [])
        {
            try
            {
                if (FindSuccessfulPing(url) is not { } latency)
                    continue;
                latency.tmpPayload = url;
                reached.Add(latency);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }

        if (reached.MinBy(latency => latency.time) is { } best)
        {
            Log.Info($"[HOTUPDATE] GameVersion GetWebServerUrl from cachedDomain, url:{best.tmpPayload} latency:{best.time}");
            return best.tmpPayload;
        }

        string fromList = Instance.serverlistConfig?.GetWebUrl() ?? "";
        Log.Info($"[HOTUPDATE] GameVersion GetWebServerUrl from config, url:{fromList}");
        return fromList;
    }

    /// <summary>The gateway at which the player logs in; chosen once per update version.</summary>
    public static ServerInfo GetLoginServerInfo()
    {
        GameVersion store = Instance;
        if (store.loginServerInfo is { } chosen)
            return chosen;
        var info = new ServerInfo { key = GetChannel(), ip = ChooseGateWay(), port = store.updateVersion?.GetPort() ?? 0 };
        Log.Info($"{CommonDefine.HOTUPDATE} GetLoginServerInfo,{info}");
        return store.loginServerInfo = info;
    }

    public static void ClearLoginServerInfo() => Instance.loginServerInfo = null;

    public static string GetRandomIPGate() => Instance.updateVersion?.GetRandomIPGate() ?? "";

    /// <summary>The latest ping result of each host. They are saved in the preferences for later starts.</summary>
    public static Dictionary<string, DomainPingLatency> GetDomainPingLengcy()
    {
        GameVersion store = Instance;
        if (store.domainPingLengcy != null)
            return store.domainPingLengcy;
        try
        {
            store.domainPingLengcy = Json.Read<Dictionary<string, DomainPingLatency>>(Preferences.GetText(SAVE_KEY_CACHED_DOMAIN_LENGCY), JsonStyle.Members);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }

        return store.domainPingLengcy ??= [];
    }

    public static void SetDomainPing(DomainPingLatency latency)
    {
        GetDomainPingLengcy()[latency.baseAddress] = latency;
        SaveDomainPing();
    }

    /// <summary>Makes <see cref="GetWebServerUrl"/> prefer other services than one that has failed, although its machine may still answer pings.</summary>
    internal static void SetUnreachable(string url) => SetDomainPing(new() { baseAddress = UrlUtils.ExtractBaseAddress(url) });

    public static void SaveDomainPing()
    {
        try
        {
            string text = Json.Write(GetDomainPingLengcy(), JsonStyle.Members);
            if (text.Length > 0)
                Preferences.SetText(SAVE_KEY_CACHED_DOMAIN_LENGCY, text);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    private static string ChooseGateWay()
    {
        string best = "";
        float bestTime = float.MaxValue;
        foreach (string host in Instance.updateVersion?.GetGateWays() ?? [])
        {
            try
            {
                if (FindSuccessfulPing(host) is { } latency && (best.Length == 0 || latency.time < bestTime))
                    (best, bestTime) = (host, latency.time);
            }
            catch (Exception e)
            {
                Log.Error($"{host} {e.Message}");
            }
        }

        if (best.Length > 0)
        {
            Log.Info($"[HOTUPDATE] GameVersion GetLoginServerInfo from cachedDomain,gateWayHost:{best},latency:{bestTime}");
            return best;
        }

        best = Instance.updateVersion?.GetGateWay() ?? "";
        Log.Info($"[HOTUPDATE] GameVersion GetLoginServerInfo from config, gateWayHost:{best}");
        return best;
    }

    private static DomainPingLatency? FindSuccessfulPing(string url) =>
        GetDomainPingLengcy().GetValueOrDefault(UrlUtils.ExtractBaseAddress(url)) is { pingSuccess: true } latency ? latency : null;

    /// <summary>The ping result of one host.</summary>
    public class DomainPingLatency
    {
        /// <summary>The host name.</summary>
        public string baseAddress = "";
        public bool pingSuccess;
        /// <summary>The average latency in seconds, including the penalties for failures.</summary>
        public float time;
        /// <summary>Scratch field of <see cref="GetWebServerUrl"/>: the URL that this host was taken from.</summary>
        public string tmpPayload = "";
    }
}
