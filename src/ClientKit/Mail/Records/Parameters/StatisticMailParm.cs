namespace Plugins.ORVKStageMailSDK;

/// <summary>The "param" of "send-statistic-mail".</summary>
public class StatisticMailParm
{
    /// <summary>How long the poll stays open.</summary>
    public long timeoutDur;
    public MailSendData? sendMailData;
}
