using System.Globalization;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>A login request, signed like the session's connect query.</summary>
[Serializable]
public class LoginReq
{
    public string? appId;
    public string? userId;
    public int serverId;
    public string? time;
    public string? sign;
    public string? signTime;
    public string? newLogin;
    public string? deviceType;
    public string? commonSdkVersion;
    public string? chatSdkVersion;
    public string? mailSdkVersion;

    public LoginReq(string? appId, string? userId, int serverId, long time)
    {
        this.appId = appId;
        this.userId = userId;
        this.serverId = serverId;
        this.time = time.ToString(CultureInfo.InvariantCulture);
        sign = EncryptHelper.signInitConfig(appId, userId, this.time);
    }
}
