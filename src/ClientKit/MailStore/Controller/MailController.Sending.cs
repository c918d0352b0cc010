using static Plugins.ORVKStageMailSDK.EnumWCBFlag;
using static Plugins.ORVKStageMailSDK.ORVKSDKConstant;

namespace Plugins.ORVKStageMailSDK;

internal sealed partial class MailController
{
    /// <summary>The lifetime that is reported for every statistics mail that was sent.</summary>
    public const int mMailLifeTime = 864000;

    private const string SendStopped = "sendMailToPlayer stop : ";

    /// <summary>Sends <paramref name="count"/> copies of a mail. The game hears of each one that the service accepts.</summary>
    public void sendMailToPlayer(
        long fromRoleId, long[]? toRoleIds, string[]? flags, string? title, string? content, int mailType,
        string? userdata, long lifetime, string? version, int count, string? subTitle)
    {
        if (!CheckMailSDKEnable(bCheckInit: true))
        {
            StoreLog.Warning(SendStopped + "CheckMailSDKEnable");
            return;
        }

        // Without a copy there would be no reply to release the mark.
        if (count < 1 || !operatorExecuteFunctionSet(WCBFlag_sendMailToPlayer, bAdd: true))
        {
            StoreLog.Warning(SendStopped + (count < 1 ? $"count is {count}" : "operatorExecuteFunctionSet"));
            return;
        }

        var mail = new MailSendData(fromRoleId, toRoleIds?.ToArray(), flags?.ToArray(), title, content, mailType, userdata, lifetime, version, subTitle);
        Start(WCBFlag_sendMailToPlayer, nameof(sendMailToPlayer), sendMailToPlayerCallBack, operation =>
        {
            object? result = null;
            for (int i = 0; i < count && !IsStopped(operation); i++)
            {
                result = operation.Send<MailResult>(Request(CMD_SEND_USER_MAIL, mail), 0,
                    reply => IsStopped(operation) ? null : SendReport(reply, mail, lifetime, statisticsTime: 0));
            }

            return result;
        });

        static bool IsStopped(StoreOperation operation)
        {
            if (operation.IsOver)
                StoreLog.Warning(SendStopped + "CheckDestory");
            return operation.IsOver;
        }
    }

    public void sendMailToPlayerCallBack(object? obj) => Finish(WCBFlag_sendMailToPlayer, nameof(sendMailToPlayerCallBack), () => DeliverSendReport(obj));

    /// <summary>Sends a mail that its receivers can answer until <paramref name="statisticsTime"/>, in the service's unit, has passed.</summary>
    public void sendStatisticsMailToPlayer(
        long fromRoleId, long[]? toRoleIds, string? title, string? content, int mailType, long statisticsTime,
        string[]? flags, string? userdata, long lifetime, string? version, string? subTitle)
    {
        if (!TryBegin(WCBFlag_sendStatisticsMailToPlayer))
            return;
        var mail = new MailSendData(fromRoleId, toRoleIds?.ToArray(), flags?.ToArray(), title, content, mailType, userdata, lifetime, version, subTitle);
        Start(WCBFlag_sendStatisticsMailToPlayer, nameof(sendMailToPlayer), sendStatisticsMailToPlayerCallBack, operation =>
        {
            if (operation.IsOver)
                return null;
            StoreLog.Info($"sendStatisticsMailToPlayer--fromRoleId:{fromRoleId}---toRoleIds:{MailJson.Write(mail.toRoleIds)}");
            return operation.Send<MailResult>(Request(CMD_SEND_STATISTICS_MAIL, new StatisticMailParm { sendMailData = mail, timeoutDur = statisticsTime }), 0,
                reply => operation.IsOver ? null : SendReport(reply, mail, mMailLifeTime, statisticsTime));
        });
    }

    public void sendStatisticsMailToPlayerCallBack(object? obj) =>
        Finish(WCBFlag_sendStatisticsMailToPlayer, nameof(sendStatisticsMailToPlayerCallBack), () => DeliverSendReport(obj));

    private static object? SendReport(MailResult? reply, MailSendData mail, long lifetime, long statisticsTime)
    {
        if (!Succeeded(reply))
            return Fail($"{TAG}:sendMailToPlayer-err:mHttpClient.sendMail failed--result={MailJson.Write(reply)}");
        return new ORVKMailSendResult(
            mail.fromRoleId, mail.toRoleIds, mail.flags, mail.title, mail.content, mail.mailType, mail.userdata,
            lifetime, statisticsTime, mail.version, result: true, mail.subTitle);
    }

    private static void DeliverSendReport(object? result)
    {
        if (result is ORVKMailSendResult report)
            Observer.notifyGameSendMail(report);
    }
}
