using Engine.Application;

namespace QUON.Common;

/// <summary>The version service's record: the versions that this client should have, their download URLs and the gateways.</summary>
public class UpdateVersion
{
    public string[]? gateWayHost;
    public int gateWayTcpPort;
    public int gateWayWebSocketPort;
    public bool gateWaySSL;
    public string? versionCustomStr;
    public string[]? directGateWayHost;
    public string? recommendAppVersion;
    public string? appDownloadUrl;
    public string[]? appDownloadUrls;
    public string? resDownloadUrl;
    public string[]? resDownloadUrls;
    public string? confDownloadUrl;
    public string[]? confDownloadUrls;
    public string? protoDownloadUrl;
    public string[]? protoDownloadUrls;
    public string? resVersion;
    public string? confVersion;
    public string? protoVersion;
    public string? appCustomStr;
    public int updateStrategy;
    public int resUpdateStrategy = (int)EResUpdateStrategy.ForceUpdate;
    public int appUpdateStrategy;
    public int serverId;
    public int serverStatus;
    public bool isWhitelist;
    public int sdkServerType = 2;

    private string cachedResUrl = "", cachedConfUrl = "";
    private int seq;

    public string? GetRecommendAppVersion() => recommendAppVersion;

    public string? GetAppDownloadAddr() => appDownloadUrl;

    public string? GetResVersion() => resVersion;

    public string? GetCfgVersion() => confVersion;

    public string? GetProtoVersion() => protoVersion;

    public int GetPort() => gateWayTcpPort;

    public int GetAppSize() => 0;

    public string[] GetGateWays() => gateWayHost ?? [];

    public EAppUpdateStrategy GetAppUpdateStrategy()
    {
        if (!Enum.IsDefined((EAppUpdateStrategy)appUpdateStrategy))
            appUpdateStrategy = (int)EAppUpdateStrategy.DoNothing;
        return (EAppUpdateStrategy)appUpdateStrategy;
    }

    public EResUpdateStrategy GetResUpdateStrategy()
    {
        if (!Enum.IsDefined((EResUpdateStrategy)resUpdateStrategy))
            resUpdateStrategy = (int)EResUpdateStrategy.ForceUpdate;
        return (EResUpdateStrategy)resUpdateStrategy;
    }

    public EServerStatus GetServerStatus() => Enum.IsDefined((EServerStatus)serverStatus) ? (EServerStatus)serverStatus : EServerStatus.EGS_NORMAL;

    /// <summary>Returns the gateway hosts round-robin; empty if there are none.</summary>
    public string GetGateWay()
    {
        if (gateWayHost is not { Length: > 0 })
            return "";
        int index = seq < gateWayHost.Length ? seq : 0;
        seq = index + 1;
        return gateWayHost[index];
    }

    /// <summary>A random one of the direct gateway hosts; empty if there are none.</summary>
    public string GetRandomIPGate() => directGateWayHost is { Length: > 0 } ? directGateWayHost[App.Random.Next(directGateWayHost.Length)] : "";

    public string GetResDownloadAddr()
    {
        if (cachedResUrl.Length == 0)
            cachedResUrl = $"{resDownloadUrl}res/{resVersion}/";
        return cachedResUrl;
    }

    public string GetCfgAddr()
    {
        if (cachedConfUrl.Length == 0)
            cachedConfUrl = $"{confDownloadUrl}conf/{confVersion}/";
        return cachedConfUrl;
    }

    public override string ToString() =>
        $"gateWayHost: {Listed(gateWayHost)}, gateWayTcpPort: {gateWayTcpPort}, gateWayWebSocketPort: {gateWayWebSocketPort}, gateWaySSL: {gateWaySSL}, "
        + $"versionCustomStr: {versionCustomStr}, directGateWayHost: {Listed(directGateWayHost)}, recommendAppVersion: {recommendAppVersion}, "
        + $"appDownloadUrl: {appDownloadUrl}, resDownloadUrl: {resDownloadUrl}, confDownloadUrl: {confDownloadUrl}, protoDownloadUrl: {protoDownloadUrl}, "
        + $"resVersion: {resVersion}, confVersion: {confVersion}, protoVersion: {protoVersion}, appCustomStr: {appCustomStr}, "
        + $"updateStrategy: {updateStrategy}, resUpdateStrategy: {resUpdateStrategy}, appUpdateStrategy: {appUpdateStrategy}, "
        + $"serverId: {serverId}, serverStatus: {serverStatus}, isWhitelist: {isWhitelist}, sdkServerType: {sdkServerType}";

    private static string Listed(string[]? hosts) => $"[{string.Join(", ", hosts ?? [])}]";
}

public enum EResUpdateStrategy
{
    DoNothing = 0,
    ForceUpdate = 1,
}

public enum EAppUpdateStrategy
{
    DoNothing = 0,
    ForceUpdate = 1,
    RecommendUpdate = 2,
}

public enum EServerStatus
{
    EGS_NORMAL = 0,
    EGS_CLOSE = 1,
    EGS_HOT = 2,
    EGS_RECOMMEND = 3,
    EGS_HIDE = 4,
    EGS_ABANDON = 5,
    EGS_HIDE_NO_LOGIN = 6,
}
