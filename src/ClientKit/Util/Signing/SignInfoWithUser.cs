using System.Globalization;

namespace Plugins.OrvkUtilSDK;

/// <summary>Query parameters signed with the app id, the user id and the current time.</summary>
public sealed class SignInfoWithUser
{
    public string? a;
    public long t;
    public string? u;
    public string? s;

    public SignInfoWithUser(string? appId, string? userId)
    {
        a = appId;
        u = userId;
        t = TimeHelper.ClientTimeNow();
        s = EncryptHelper.stringTimeMD5(t.ToString(CultureInfo.InvariantCulture), appId, userId);
    }

    public string? appId { get => a; set => a = value; }
    public long time { get => t; set => t = value; }
    public string? userId { get => u; set => u = value; }
    public string? sign { get => s; set => s = value; }

    public string ConvertUrlParams() => $"a={a}&t={t}&u={u}&s={s}";

    public static string ConvertUrlParams(string? appId, string? userId) => new SignInfoWithUser(appId, userId).ConvertUrlParams();
}
