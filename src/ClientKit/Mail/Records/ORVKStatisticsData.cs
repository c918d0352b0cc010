namespace Plugins.ORVKStageMailSDK;

/// <summary>The statistics part of a mail: a poll that its receivers can answer.</summary>
public class ORVKStatisticsData
{
    public long creatorId;
    public string statisticId = "";

    /// <summary>When the poll closes, in milliseconds since 1970 UTC.</summary>
    public long timeout;

    /// <summary>This player's answer.</summary>
    public string reply = "";
}
