namespace Plugins.ORVKStageMailSDK;

/// <summary>The "param" of a send command.</summary>
public class MailSendData
{
    public long fromRoleId;
    public long[]? toRoleIds;
    public string[] flags;
    public string? title;
    public string? content;
    public int mailType;
    public string? userdata;
    public long lifetime;
    public string? version;
    public string? subTitle;

    public MailSendData(long fromRoleId, long[]? toRoleIds, string[]? flags, string? title, string? content, int mailType, string? userdata,
        long lifetime, string? version, string? subTitle)
    {
        this.fromRoleId = fromRoleId;
        this.toRoleIds = toRoleIds;
        this.flags = flags ?? [];
        this.title = title;
        this.content = content;
        this.mailType = mailType;
        this.userdata = userdata;
        this.lifetime = lifetime;
        this.version = version;
        this.subTitle = subTitle;
    }
}
