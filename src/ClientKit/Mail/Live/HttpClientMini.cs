using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.MiniRunTime.Net;

public static class HttpClientMini
{
    /// <summary>The query string of a mail command, signed with the current time. Nothing in it is URL-encoded.</summary>
    public static string ConvertUrlParams(string? appId, string? secret, string? userId, int serverId)
    {
        long now = TimeHelper.ClientNow();
        return FormattableString.Invariant($"s={EncryptHelper.sign(appId, now, secret)}&a={appId}&t={now}&server_id={serverId}&u={userId}");
    }
}
