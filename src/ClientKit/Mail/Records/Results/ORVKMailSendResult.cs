namespace Plugins.ORVKStageMailSDK;

/// <summary>A mail that was sent.</summary>
public class ORVKMailSendResult
{
    public long fromRoleId;
    public long[]? toRoleIds;
    public string[]? flags;
    public string? title;

    /// <summary>From the live client, the whole request body rather than the mail's content.</summary>
    public string? content;
    public int mailType;
    public string? userdata;
    public long lifetime;
    public long statisticsTime;
    public string? version;
    public bool result;
    public string? subTitle;

    public ORVKMailSendResult()
    {
    }

    public ORVKMailSendResult(long fromRoleId, long[]? toRoleIds, string[]? flags, string? title, string? content, int mailType, string? userdata,
        long lifetime, long statisticsTime, string? version, bool result, string? subTitle)
    {
        this.fromRoleId = fromRoleId;
        this.toRoleIds = toRoleIds;
        this.flags = flags;
        this.title = title;
        this.content = content;
        this.mailType = mailType;
        this.userdata = userdata;
        this.lifetime = lifetime;
        this.statisticsTime = statisticsTime;
        this.version = version;
        this.result = result;
        this.subTitle = subTitle;
    }

    /// <summary>Returns null for an empty or malformed text.</summary>
    public static ORVKMailSendResult? fromJson(string? message) => MailJson.ReadOrNull<ORVKMailSendResult>(message);
}
