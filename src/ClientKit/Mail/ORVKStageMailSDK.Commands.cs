using Package.Runtime.MiniRunTime;

namespace Plugins.ORVKStageMailSDK;

// The current API: each call becomes one command to the mail service. A call is dropped without an answer before start-up has finished
// and while the same command is in flight. A failed request is only logged.
public sealed partial class ORVKStageMailSDK
{
    private MailControllerMini? LiveClient => isInited ? MailControllerMini.getInstance() : null;

    /// <summary>Sends <paramref name="count"/> copies of a mail; <c>notifyGameSendMail</c> reports each one that the service accepts.</summary>
    public void sendMailV1(long fromRoleId, long[]? toRoleIds, string[]? flags, string? title, string? content, int mailType, int count, string? userdata,
        long lifetime, string? version, string? subTitle) =>
        LiveClient?.sendMailToPlayer(fromRoleId, toRoleIds, flags, title, content, mailType, userdata: userdata, lifetime: lifetime, version: version,
            count: count, subTitle: subTitle ?? "");

    /// <summary>Sends a poll that stays open for <paramref name="statisticsTime"/>; <c>notifyGameSendMail</c> reports it if the service accepts it.</summary>
    public void SendStatisticsMailV1(long fromRoleId, long[]? toRoleIds, string[]? flags, string? title, string? content, int mailType, long statisticsTime,
        string? userdata, long lifetime, string? version, string? subTitle) =>
        LiveClient?.sendStatisticsMailToPlayer(fromRoleId, toRoleIds, title: title, content: content, mailType: mailType, statisticsTime: statisticsTime,
            flags: flags, userdata: userdata, lifetime: lifetime, version: version, subTitle: subTitle ?? "");

    /// <summary>
    /// Asks for a page of mails older (<paramref name="order"/> 0) or newer (1) than <paramref name="fromTime"/>; -1 asks for the newest.
    /// Answered by <c>noQueryMailListResult</c>, which carries <paramref name="mark"/> unchanged.
    /// </summary>
    public void QueryMailList(int[]? typeList, bool needMailContent, long fromTime, int order, int count, string? mark, bool filterLockMail) =>
        LiveClient?.SendQueryMailList(typeList, needMailContent, fromTime, order: order, count: count, mark, filterLockMail);

    /// <summary>Asks for a page of locked mails; a <paramref name="fromTime"/> of 0 or less means now. Answered by <c>onQueryMailListLockResult</c>.</summary>
    public void QueryLockedMailList(bool needMailContent, long fromTime, int count, int order, string? mark) =>
        LiveClient?.SendQueryLockMailList(needMailContent, fromTime, count: count, mark: mark, order: order);

    /// <summary>Deletes the read mails of these types. Answered by <c>onDeleteMail</c>, which carries <paramref name="mark"/> unchanged.</summary>
    public void DeleteMail(int[]? typeList, int[]? mark) => LiveClient?.DeleteMail(typeList, mark);

    /// <summary>Answered by <c>onDeleteMailIds</c>.</summary>
    public void deleteMailIds(string[]? mailIds) => LiveClient?.DeleteMailIds(mailIds);

    /// <summary>Answered by <c>onMarkAsReadResult</c>.</summary>
    public void markAsRead(int[]? mailTypes, string[]? mailIds) => LiveClient?.markAsRead(mailTypes, mailIds);

    /// <summary>Answered by <c>onMarkAsReadResult</c>; <paramref name="scope"/> is ignored.</summary>
    public void markAsRead(int scope, int[]? mailTypes, string[]? mailIds) => markAsRead(mailTypes, mailIds);

    /// <summary>Answered by <c>onLockMailResult</c>.</summary>
    public void lockMail(string[]? mailIds) => LiveClient?.lockMail(mailIds, isLock: true);

    /// <summary>Answered by <c>onLockMailResult</c>. Counts as the same command as <see cref="lockMail"/>.</summary>
    public void unlockMail(string[]? mailIds) => LiveClient?.lockMail(mailIds, isLock: false);

    /// <summary>Answered by <c>onGetMailContentResult</c>, with the contents by mail id.</summary>
    public void GetMailContent(string[]? mailIds) => LiveClient?.GetMailContent(mailIds);

    /// <summary>Asks for mails without their contents. Answered by <c>onGetMailData</c>.</summary>
    public void GetMailData(string[]? mailIds) => LiveClient?.GetMailData(mailIds);

    /// <summary>Asks for a poll's answers. Answered by <c>notifyGameMailStatisticsMessage</c> unless the service refuses.</summary>
    public void GetMailStatisticInfo(string? statisticId) => LiveClient?.GetMailStatisticInfo(statisticId);

    /// <summary>Answers a poll. The changed mail comes back through <c>notifyMailUpdate</c>.</summary>
    public void StatisticsMailReply(string? mailId, string? replyOptions, string? statisticId) =>
        LiveClient?.StatisticsMailReply(mailId: mailId, replyOptions: replyOptions, statisticId: statisticId);
}
