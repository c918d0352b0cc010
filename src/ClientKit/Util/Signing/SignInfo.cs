namespace Plugins.OrvkUtilSDK;

/// <summary>Query parameters signed with the app id, the current time and the API secret.</summary>
public sealed class SignInfo
{
    public string? a;
    public string? apiSecret;
    public long t;
    public string? s;

    public SignInfo(string? appId, string? apiSecret)
    {
        a = appId;
        t = TimeHelper.ClientTimeNow();
        this.apiSecret = apiSecret;
        s = EncryptHelper.sign(appId, t, apiSecret);
    }

    public string? appId { get => a; set => a = value; }
    public long time { get => t; set => t = value; }
    public string? sign { get => s; set => s = value; }

    public string ConvertUrlParams() => $"a={a}&t={t}&s={s}";

    /// <summary>Builds the signed query string for a service request, including the server id and user id.</summary>
    public static string ConvertUrlParams(string? appId, string? secret, string? userId, int serverId)
    {
        long now = TimeHelper.ClientTimeNow();
        return $"s={EncryptHelper.sign(appId, now, secret)}&a={appId}&t={now}&server_id={serverId}&u={userId}";
    }
}
