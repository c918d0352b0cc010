namespace Plugins.ORVKStageMailSDK;

/// <summary>How many mails of some types have an unclaimed (or claimed) reward.</summary>
public class ORVKMailUnRewardCountResult
{
    public int count;
    public int[]? mailTypes;
    public bool isUnReward;
    public string? mark;

    /// <summary>Returns null for an empty or malformed text.</summary>
    public static ORVKMailUnRewardCountResult? fromJson(string? message) => MailJson.ReadOrNull<ORVKMailUnRewardCountResult>(message);
}
