namespace Plugins.ORVKStageMailSDK;

/// <summary>Unread counts as two parallel arrays, for JSON mappers without maps.</summary>
public class ORVKMailUnreadInfoJson
{
    public int unreadCount;
    public int[]? mailTypes;
    public int[]? unreadCounts;

    /// <summary>Returns null for an empty or malformed text.</summary>
    public static ORVKMailUnreadInfoJson? fromJson(string? message) => MailJson.ReadOrNull<ORVKMailUnreadInfoJson>(message);
}
