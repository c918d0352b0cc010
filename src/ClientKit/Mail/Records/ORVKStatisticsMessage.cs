namespace Plugins.ORVKStageMailSDK;

/// <summary>The answers collected for a statistics mail.</summary>
public class ORVKStatisticsMessage
{
    public string? appId;
    public string? statisticId;
    public long creatorId;
    public Dictionary<string, string>? statisticData;
}
