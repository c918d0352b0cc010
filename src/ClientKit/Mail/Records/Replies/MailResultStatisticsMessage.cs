namespace Plugins.ORVKStageMailSDK;

/// <summary>The reply to "get-statistic-info".</summary>
public class MailResultStatisticsMessage : MailResult
{
    public ORVKStatisticsMessage? data;

    public MailResultStatisticsMessage() => retCode = "";
}
