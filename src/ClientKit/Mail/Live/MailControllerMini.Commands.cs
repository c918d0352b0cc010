using System.Text.Json;
using Plugins.ORVKStageMailSDK;
using static Plugins.ORVKStageMailSDK.EnumWCBFlag;
using static Plugins.ORVKStageMailSDK.ORVKSDKConstant;
using static SerializableConfig;

namespace Package.Runtime.MiniRunTime;

// What each command sends and how its reply is read. ORVKStageMailSDK documents them for the game.
public sealed partial class MailControllerMini
{
    private const string SerializedPrefix = "序列化成功：";

    public void sendMailToPlayer(long fromRoleId, long[]? toRoleIds, string[]? flags, string? title, string? content, int mailType, string? userdata,
        long lifetime, string? version, int count, string? subTitle)
    {
        var mail = new MailSendData(fromRoleId, toRoleIds, flags, title, content, mailType, userdata, lifetime, version, subTitle);
        Submit(new MailCommand<ORVKMailSendResult>(WCBFlag_sendMailToPlayer, nameof(sendMailToPlayer))
        {
            Request = () => Sign(CMD_SEND_USER_MAIL, new MailToPlayerRequest { param = mail }),
            Copies = count,
            Read = reply => ReadSendResult(nameof(sendMailToPlayer), reply, mail, flags),
            Callback = static (run, result) => run.Observer?.notifyGameSendMail(result),
        });
    }

    public void sendStatisticsMailToPlayer(long fromRoleId, long[]? toRoleIds, string? title, string? content, int mailType, long statisticsTime,
        string[]? flags, string? userdata, long lifetime, string? version, string? subTitle)
    {
        var mail = new MailSendData(fromRoleId, toRoleIds, flags, title, content, mailType, userdata, lifetime, version, subTitle);
        Submit(new MailCommand<ORVKMailSendResult>(WCBFlag_sendStatisticsMailToPlayer, nameof(sendStatisticsMailToPlayer))
        {
            Request = () => Sign(CMD_SEND_STATISTICS_MAIL,
                new StatisticsMailToPlayerRequest { param = new() { timeoutDur = statisticsTime, sendMailData = mail } }),
            Read = reply => ReadSendResult(nameof(sendStatisticsMailToPlayer), reply, mail, flags),
            Callback = static (run, result) => run.Observer?.notifyGameSendMail(result),
            CallbackLabel = "sendStatisticsMailToPlayerCallBack",
        });
    }

    public void SendQueryMailList(int[]? typeList, bool needMailContent, long fromTime, int order, int count, string? mark, bool filterLockMail) =>
        Submit(new MailCommand<MailPage<ORVKQueryMailListInfo>>(WCBFlag_QueryMailList, "QueryMailList")
        {
            Request = () => Traced("QueryMailList-MailListParam:", "QueryMailList-GetMailListRequest",
                Sign(GET_MAIL_PAGING, new GetMailListRequest { param = new(typeList, needMailContent, fromTime, order, count, filterLockMail) })),
            Read = reply =>
            {
                (List<ORVKMailData>? mails, string? retCode) = ReadPage(reply);
                return MailPage<ORVKQueryMailListInfo>.Of(new() { mark = mark, mailTypes = typeList, mailList = mails, order = order, retCode = retCode });
            },
            ReadsInBackground = true,
            Callback = static (run, page) => run.Observer?.noQueryMailListResult(page.Record, page.Json),
        });

    public void SendQueryLockMailList(bool needMailContent, long fromTime, int count, string? mark, int order) =>
        Submit(new MailCommand<MailPage<ORVKQueryMailListLockInfo>>(WCBFlag_QueryLockMailList, "QueryMailListLock")
        {
            Request = () => Traced("QueryMailListLock-MailListParamLock:", "QueryMailListLock-GetMailListLockRequest",
                Sign(GET_LOCK_MAILLIST, new GetMailListLockRequest { param = new(needMailContent, fromTime, count, order) })),
            Read = reply =>
            {
                (List<ORVKMailData>? mails, string? retCode) = ReadPage(reply);
                return MailPage<ORVKQueryMailListLockInfo>.Of(new() { mark = mark, mailList = mails, retCode = retCode });
            },
            ReadsInBackground = true,
            Callback = static (run, page) => run.Observer?.noQueryMailListLockResult(page.Record, page.Json),
        });

    public void DeleteMail(int[]? typeList, int[]? mark) => Submit(new MailCommand<DeleteMailResponse>(WCBFlag_DeleteMail, nameof(DeleteMail))
    {
        Request = () => Sign(DELETE_HAS_READ, new DeleteMailRequest { param = new() { typeList = typeList } }),
        Read = reply =>
        {
            DeleteMailResponse response = MailJson.Read<DeleteMailResponse>(reply.Text);
            response.data ??= new DeleteMailData();
            response.data.delSuccList ??= [];
            response.mark = mark ?? [];
            return response;
        },
        Callback = static (run, response) =>
        {
            if (response.retCode != null)
                run.Observer?.onDeleteMail(response);
        },
    });

    public void DeleteMailIds(string[]? mailIds) => Submit(new MailCommand<string>(WCBFlag_DeleteMailIds, "OnNotifyGameDeleteMail")
    {
        Request = () => Sign(CMD_UPDATE_DELETE_STATUS, new MailGetDataRequest { param = new() { mailIdList = mailIds } }),
        Read = static reply => reply.Text,
        Callback = static (run, text) =>
        {
            ORVKMailSDKLog.LogError($"{TAG}:————————————OnNotifyGameDeleteMail1:{text}");
            DeleteMailIdsResponse response = MailJson.Read<DeleteMailIdsResponse>(text);
            if (response.retCode == null)
                return;
            ORVKMailSDKLog.LogError($"{TAG}:————————————OnNotifyGameDeleteMail4:{MailJson.Write(response)}");
            run.Observer?.onDeleteMailIds(response);
        },
    });

    public void markAsRead(int[]? mailTypes, string[]? mailIds) => Submit(new MailCommand<string>(WCBFlag_markAsRead, nameof(markAsRead))
    {
        Request = () => Sign(CMD_UPDATE_READ_STATUS, new MailGetDataRequest { param = new() { mailIdList = mailIds, mailTypeList = mailTypes } }),
        Read = static reply => reply.Text,
        Callback = static (run, text) => run.Observer?.onMarkAsReadResult(MailJson.Read<OperationResponse>(text)),
    });

    public void lockMail(string[]? mailIds, bool isLock) => Submit(new MailCommand<OperationResponse>(WCBFlag_lockMail, nameof(lockMail))
    {
        Request = () => Sign(CMD_UPDATE_LOCK_STATUS, new MaillockRequest { param = new() { mailIdList = mailIds, status = isLock ? "true" : "false" } }),
        Read = reply =>
        {
            OperationResponse response = MailJson.Read<OperationResponse>(reply.Text);
            response.isLock = isLock;
            return response;
        },
        Callback = static (run, response) => run.Observer?.onLockMailResult(response),
        CallbackLabel = "lockMailCallBack",
    });

    public void GetMailContent(string[]? mailIds) => Submit(new MailCommand<MailResultContent>(WCBFlag_GetMailContent, nameof(GetMailContent))
    {
        Request = () => Sign(CMD_GET_MAIL_CONTENT, new MailContentRequest { param = new() { mailContentIdList = mailIds } }),
        Read = static reply => MailJson.Read<MailResultContent>(reply.Text),
        ReadsInBackground = true,
        Callback = static (run, contents) => run.Observer?.onGetMailContentResult(contents),
    });

    public void GetMailData(string[]? mailIds) => Submit(new MailCommand<MailResponse>(WCBFlag_GetMailData, nameof(GetMailData))
    {
        Request = () => MailDataRequestFor(mailIds),
        Read = static reply => MailJson.Read<MailResponse>(reply.Text),
        ReadsInBackground = true,
        Callback = static (run, mails) => run.Observer?.onGetMailData(mails),
    });

    /// <summary>
    /// Like <see cref="GetMailData"/>, whose in-flight mark it shares, but callable from any thread and answered by a callback on the main thread.
    /// The callback doesn't run if the call is dropped or the request fails.
    /// </summary>
    public void GetMailDataFunction(string[]? mailIds, Action<MailResponse>? callback) => GetMailDataFunction(currentRun, mailIds, callback);

    public void GetMailStatisticInfo(string? statisticId) =>
        Submit(new MailCommand<ORVKStatisticsMessage>(WCBFlag_GetMailStatisticInfo, nameof(GetMailStatisticInfo))
        {
            Request = () => Sign(CMD_GET_STATISTICS_INFO, new GetMailStatisticInfoRequest { param = new() { statisticId = statisticId } }),
            LogsFailedPost = false,
            Read = ReadStatistics,
            Callback = static (run, message) => run.Observer?.notifyGameMailStatisticsMessage(message),
        });

    public void StatisticsMailReply(string? mailId, string? replyOptions, string? statisticId) =>
        Submit(new MailCommand<ORVKMailData>(WCBFlag_StatisticsMailReply, nameof(StatisticsMailReply))
        {
            Request = () => Sign(CMD_REPLY_STATISTICS_MAIL,
                new StatisticsMailRequest { param = new() { statisticId = statisticId, reply = replyOptions, replyFromMailId = mailId } }),
            LogsFailedPost = false,
            Read = ReadAnsweredMail,
            Callback = static (run, mail) =>
            {
                ORVKMailSDKLog.LogError("StatisticsMailReplyCallBack notifyMailUpdateToGame");
                NotifyMailUpdate(run, [mail]);
            },
            CallbackLabel = "StatisticsMailReplyCallBack",
        });

    internal void GetMailDataFunction(MailRun run, string[]? mailIds, Action<MailResponse>? callback) =>
        Submit(new MailCommand<object>(WCBFlag_GetMailData, nameof(GetMailData))
        {
            Request = () => MailDataRequestFor(mailIds),
            Read = reply =>
            {
                if (reply.IsOk)
                    callback?.Invoke(MailJson.Read<MailResponse>(reply.Text));
                return null;
            },
        }, run);

    private static MailServiceRequest Traced(string paramTrace, string requestTrace, MailServiceRequest request)
    {
        ORVKMailSDKLog.Log($"{TAG}:{paramTrace}");
        ORVKMailSDKLog.Log($"{TAG}:{requestTrace}");
        ORVKMailSDKLog.Log(SerializedPrefix + request.Body);
        return request;
    }

    private static (List<ORVKMailData>? Mails, string? RetCode) ReadPage(MailServiceReply reply)
    {
        MailResultNewList page = MailJson.Read<MailResultNewList>(reply.Text);
        return page.data != null ? (page.data.mailList, page.retCode) : throw new JsonException($"The reply has no \"data\": {reply.Text}");
    }

    private static ORVKMailSendResult? ReadSendResult(string label, MailServiceReply reply, MailSendData mail, string[]? flags)
    {
        if (!reply.IsOk)
            return null;
        if (IsRefusal(reply.Text))
        {
            LogFailure(label, reply.Text);
            return null;
        }

        return new ORVKMailSendResult(mail.fromRoleId, mail.toRoleIds, flags, mail.title, content: reply.Request.Body, mail.mailType, mail.userdata,
            mail.lifetime, statisticsTime: 0, mail.version, result: true, mail.subTitle);
    }

    /// <summary>Only a retCode other than "succ" refuses a mail. A reply with status 200 that has none, or isn't JSON, counts as sent.</summary>
    private static bool IsRefusal(string reply) =>
        MailJson.ReadOrNull<Dictionary<string, object?>>(reply, nameof(MailResult))?.GetValueOrDefault(nameof(MailResult.retCode))
            is not (null or RETURN_CODE_SUCCESS);

    private static ORVKStatisticsMessage? ReadStatistics(MailServiceReply reply)
    {
        if (!reply.IsOk)
            return null;
        MailResultStatisticsMessage result = MailJson.Read<MailResultStatisticsMessage>(reply.Text);
        if (result.retCode == RETURN_CODE_SUCCESS)
            return result.data;
        ORVKMailSDKLog.LogError(reply.Text);
        return null;
    }

    /// <summary>Returns null unless the reply's data is the changed mail, which its id shows.</summary>
    private static ORVKMailData? ReadAnsweredMail(MailServiceReply reply)
    {
        if (!reply.IsOk)
            return null;
        AnsweredMail result = MailJson.Read<AnsweredMail>(reply.Text);
        if (result.retCode == RETURN_CODE_SUCCESS)
            return string.IsNullOrEmpty(result.data?.mailId) ? null : result.data;
        LogFailure(nameof(StatisticsMailReply), $"mHttpClient.{CMD_REPLY_STATISTICS_MAIL} failed--result={reply.Text}");
        return null;
    }

    private MailServiceRequest MailDataRequestFor(string[]? mailIds) =>
        Sign(CMD_GET_UPDATED_MAIL_LIST, new MailDataRequest { param = new() { mailIdArray = mailIds } });

    private sealed class AnsweredMail : MailResult
    {
        public ORVKMailData? data { get; set; }
    }
}
