namespace Plugins.ORVKStageMailSDK;

/// <summary>A page of mails from the local store, by mail type.</summary>
public class ORVKMailListInfo
{
    public string? mark;
    public int[]? mailTypes;
    public Dictionary<int, List<ORVKMailData>>? mailList;

    /// <summary>Returns null for an empty or malformed text.</summary>
    public static ORVKMailListInfo? fromJson(string? message) => MailJson.ReadOrNull<ORVKMailListInfo>(message);
}
