namespace Plugins.ORVKStageMailSDK;

/// <summary>New or changed mails.</summary>
public class ORVKMailUpdateResult
{
    public ORVKMailData[]? mailList;

    /// <summary>Returns null for an empty or malformed text.</summary>
    public static ORVKMailUpdateResult? fromJson(string? message) => MailJson.ReadOrNull<ORVKMailUpdateResult>(message);
}
