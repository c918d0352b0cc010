namespace Plugins.ORVKStageMailSDK;

/// <summary>The mailbox's unread and total counts.</summary>
public class ORVKMailUnreadInfo
{
    public int unreadCount;

    /// <summary>Unread mails by mail type.</summary>
    public Dictionary<int, int>? mailTypeMap;

    /// <summary>All mails by mail type.</summary>
    public Dictionary<int, int>? allCountTypeMap;

    public ORVKMailUnreadInfo()
    {
        mailTypeMap = [];
        allCountTypeMap = [];
    }

    /// <summary>Leaves <see cref="allCountTypeMap"/> null, and <see cref="mailTypeMap"/> too unless both arrays have the same length.</summary>
    public ORVKMailUnreadInfo(ORVKMailUnreadInfoJson json)
    {
        unreadCount = json.unreadCount;
        if (json is not { mailTypes: { } types, unreadCounts: { } counts } || types.Length != counts.Length)
            return;
        mailTypeMap = [];
        for (int i = 0; i < types.Length; i++)
            mailTypeMap[types[i]] = counts[i];
    }

    /// <summary>Reads the array form of <see cref="ORVKMailUnreadInfoJson"/>, not the maps that a JSON observer receives. Null if unreadable.</summary>
    public static ORVKMailUnreadInfo? fromJson(string? message) =>
        MailJson.ReadOrNull<ORVKMailUnreadInfoJson>(message, nameof(ORVKMailUnreadInfo)) is { } json ? new(json) : null;

    public int getUnreadCount() => unreadCount;

    public void setUnreadCount(int unreadCount) => this.unreadCount = unreadCount;

    public Dictionary<int, int>? getMailTypeMap() => mailTypeMap;

    public void setMailTypeMap(Dictionary<int, int>? mailTypeMap) => this.mailTypeMap = mailTypeMap;
}
