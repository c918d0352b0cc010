using static Plugins.ORVKStageMailSDK.EnumWCBFlag;
using static Plugins.ORVKStageMailSDK.MailDBDefinition;
using static Plugins.ORVKStageMailSDK.ORVKSDKConstant;

namespace Plugins.ORVKStageMailSDK;

// A statistics mail is a poll. It stays in the top order until a scan finds that it has ended.
internal sealed partial class MailController
{
    /// <summary>The least distance of the next scan from now, in milliseconds.</summary>
    public const long mCheckStatisticsMinInterval = 10000;

    private long nextScanTime;

    /// <summary>Answers a stored statistics mail. Once the service accepts, the game gets the changed mail.</summary>
    public void StatisticsMailReply(string mailId, string replyOptions)
    {
        if (!TryBegin(WCBFlag_StatisticsMailReply))
            return;
        Start(WCBFlag_StatisticsMailReply, nameof(sendMailToPlayer), StatisticsMailReplyCallBack, operation =>
        {
            if (operation.IsOver || operation.Database.getMailInfoById(mailId) is not { statisticData: { } poll } mail)
                return null;
            if (poll.timeout < TimeHelper.ClientNowUTC())
                return Fail($"{TAG}:StatisticsMailReply-mailId:{mailId}-统计已经结束");
            Dictionary<string, object?> param = PollParameter(poll);
            param["reply"] = replyOptions;
            param["replyFromMailId"] = mailId;
            operation.Send<MailResult>(Request(CMD_REPLY_STATISTICS_MAIL, param), 0, reply =>
            {
                if (operation.IsOver)
                    return null;
                if (!Succeeded(reply))
                    return PollCommandFailed(CMD_REPLY_STATISTICS_MAIL, reply);
                poll.reply = replyOptions;
                operation.Database.updateStatisticdata(mail);
                return mail;
            });
            // Releases the mark now, so that the next poll can be answered while this reply is on its way.
            return null;
        });
    }

    public void StatisticsMailReplyCallBack(object? o) => Finish(WCBFlag_StatisticsMailReply, nameof(StatisticsMailReplyCallBack),
        () => DeliverChangedMails(nameof(StatisticsMailReplyCallBack), o is ORVKMailData mail ? [mail] : null));

    /// <summary>Fetches the answers collected for a stored statistics mail, whether or not it has ended.</summary>
    public void GetMailStatisticInfo(string mailId)
    {
        if (!TryBegin(WCBFlag_GetMailStatisticInfo))
            return;
        Start(WCBFlag_GetMailStatisticInfo, nameof(sendMailToPlayer), GetMailStatisticInfoCallBack, operation =>
        {
            if (operation.IsOver || operation.Database.getMailInfoById(mailId)?.statisticData is not { } poll)
                return null;
            return operation.Send<MailResultStatisticsMessage>(Request(CMD_GET_STATISTICS_INFO, PollParameter(poll)), 0,
                reply => operation.IsOver || Succeeded(reply) ? reply?.data : PollCommandFailed(CMD_GET_STATISTICS_INFO, reply));
        });
    }

    public void GetMailStatisticInfoCallBack(object? o) => Finish(WCBFlag_GetMailStatisticInfo, nameof(StatisticsMailReplyCallBack), () =>
    {
        if (o is ORVKStatisticsMessage message)
            Observer.notifyGameMailStatisticsMessage(message);
    });

    /// <summary>Starts a scan for ended statistics mails when one is due. Called every frame, so it neither logs nor allocates until then.</summary>
    public void CheckStatisticsTimeout()
    {
        if (isEnable && isInited && !isDestroy && TimeHelper.ClientNowUTC() >= GetNextCheckStatisticsTime() && TryBegin(WCBFlag_CheckStatisticsTimeout))
            Start(WCBFlag_CheckStatisticsTimeout, "HandleStatisticsTimeout", CheckStatisticsTimeoutCallBack, ScanStatistics);
    }

    public void CheckStatisticsTimeoutCallBack(object? o) => Finish(WCBFlag_CheckStatisticsTimeout, nameof(CheckStatisticsTimeoutCallBack), () =>
    {
        if (o is Dictionary<string, int> { Count: > 0 } ended)
            UpdateMailOrder(ended);
    });

    public long GetNextCheckStatisticsTime() => Interlocked.Read(ref nextScanTime);

    public void setNextCheckStatisticsTime(long lv)
    {
        StoreLog.Info($"{TAG}-setNextCheckStatisticsTime--{lv - TimeHelper.ClientNowUTC()}毫秒后下次检测");
        Interlocked.Exchange(ref nextScanTime, lv);
    }

    private static Dictionary<string, object?> PollParameter(ORVKStatisticsData poll) =>
        new() { ["statisticId"] = poll.statisticId, ["creatorId"] = poll.creatorId };

    private static object? PollCommandFailed(string command, MailResult? reply) =>
        Fail($"{TAG}:StatisticsMailReply-err:mHttpClient.{command} failed--result={MailJson.Write(reply)}");

    /// <summary>The timeout of each stored poll that is still in the top order, by mail id.</summary>
    private static Dictionary<string, long> ReadPollTimeouts(StoreRun run)
    {
        if (run.OpenDatabase is not { } database)
            throw ScanFailure(" ------------mDBManager is null!");
        List<string> columns = [MAIL_COLUMN_MAIL_ID, MAIL_COLUMN_ORDER, MAIL_COLUMN_STATISTICS_DATA];
        return database.getMailFiledValuesByWhere(columns, $"{MAIL_COLUMN_ORDER} > 0 AND {MAIL_COLUMN_STATISTICS_DATA} != ''").ToDictionary(
            row => row.Key,
            row => MailJson.ReadOrNull<ORVKStatisticsData>((string)row.Value[MAIL_COLUMN_STATISTICS_DATA])?.timeout
                ?? throw ScanFailure(" ------------statisticsData is null! statisticsData: "));

        static InvalidDataException ScanFailure(string reason)
        {
            StoreLog.Error(TAG + reason);
            return new InvalidDataException(TAG + reason);
        }
    }

    /// <summary>
    /// Returns the new order, 0, of each poll that has ended, and sets the next scan to the end of the first one. If one has ended already, that is
    /// after the least interval, as the service may refuse the new order.
    /// </summary>
    private object? ScanStatistics(StoreOperation operation)
    {
        // Stays in the past if the read throws, so that a failed scan is repeated after the least interval.
        long firstTimeout = 0;
        try
        {
            Dictionary<string, long> timeouts = ReadPollTimeouts(operation.Run);
            long now = TimeHelper.ClientNowUTC();
            firstTimeout = timeouts.Values.DefaultIfEmpty(long.MaxValue).Min();
            return timeouts.Where(poll => poll.Value <= now).ToDictionary(poll => poll.Key, _ => 0);
        }
        finally
        {
            if (!operation.IsOver)
                setNextCheckStatisticsTime(Math.Max(firstTimeout, TimeHelper.ClientNowUTC() + mCheckStatisticsMinInterval));
        }
    }

    /// <summary>Brings the next scan forward to the end of the first poll among these mails.</summary>
    private void AdvanceStatisticsScan(List<ORVKMailData> mails, long now)
    {
        long firstTimeout = mails.Where(mail => mail.order != 0 && !string.IsNullOrEmpty(mail.statisticData?.statisticId))
            .Select(mail => mail.statisticData!.timeout)
            .DefaultIfEmpty(long.MaxValue)
            .Min();
        long due = Math.Max(firstTimeout, now + mCheckStatisticsMinInterval);
        if (due < GetNextCheckStatisticsTime())
            setNextCheckStatisticsTime(due);
    }
}
