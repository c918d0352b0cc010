namespace Plugins.ORVKStageMailSDK;

/// <summary>Locked mails from the local store.</summary>
public class ORVKMailLockList
{
    public ORVKMailData[]? mailList;

    /// <summary>Returns null for an empty or malformed text.</summary>
    public static ORVKMailLockList? fromJson(string? message) => MailJson.ReadOrNull<ORVKMailLockList>(message);
}
