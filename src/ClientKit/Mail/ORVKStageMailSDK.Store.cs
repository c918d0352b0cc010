namespace Plugins.ORVKStageMailSDK;

// The older API, served by the local store. Unless the store has been started it refuses everything but resetTimeMarks.
public sealed partial class ORVKStageMailSDK
{
    private MailController? Store => isInited ? MailController.getInstance() : null;

    /// <summary>Sends <paramref name="count"/> copies of a mail. Each one that the service accepts is answered by <c>notifyGameSendMail</c>.</summary>
    public void sendMail(long fromRoleId, long[]? toRoleIds, string[]? flags, string? title, string? content, int mailType, int count, string? userdata,
        long lifetime, string? version) =>
        Store?.sendMailToPlayer(fromRoleId, toRoleIds, flags, title, content, mailType, userdata, lifetime, version, count, subTitle: "");

    /// <summary>Sends a poll. If the service accepts it, answered by <c>notifyGameSendMail</c>.</summary>
    public void SendStatisticsMail(long fromRoleId, long[]? toRoleIds, string[]? flags, string? title, string? content, int mailType, long statisticsTime,
        string? userdata, long lifetime, string? version) =>
        Store?.sendStatisticsMailToPlayer(fromRoleId, toRoleIds, title, content, mailType, statisticsTime, flags, userdata, lifetime, version, subTitle: "");

    /// <summary>
    /// The next <paramref name="count"/> older mails of each type, on request behind the type's top-order mails, which come once per start.
    /// Answered by <c>notifyGameMailListBeforeTimeMarks</c>.
    /// </summary>
    public void queryMailListBeforeTimeMarks(int[]? mailTypes, int count, string? mark, bool bGetTopOrderMail) =>
        Store?.queryMailListBeforeTimeMarks(mailTypes, count, mark, bGetTopOrderMail);

    /// <summary>The top-order mails of each type, once per start. Answered by <c>notifyGameTopOrderMailListMarks</c>.</summary>
    public void queryTopOrderMailListMarks(int[]? mailTypes, string? mark) => Store?.queryTopOrderMailListMarks(mailTypes, mark);

    /// <summary>The next <paramref name="count"/> older locked mails. Answered by <c>notifyLockedMailList</c>.</summary>
    public void queryLockedMailList(int count) => Store?.queryLockedMailList(count);

    /// <summary>One mail with its content. Answered by <c>notifyGameMailDetailInfo</c>, with null for an unknown mail or a failed download.</summary>
    public void queryMailDetailInfo(string mailId, long roleId) => Store?.queryMailDetailInfo(mailId, roleId);

    /// <summary>Counts the mails whose reward is waiting, or with false has been taken. Answered by <c>notifyUnRewardMailCount</c>.</summary>
    public void queryUnRewardMailCount(int[]? mailTypes, bool isUnReward, string? mark) => Store?.queryUnRewardMailCount(mailTypes, isUnReward, mark);

    /// <summary>Sets the top order, 0 to 255, by mail id. The mails that changed arrive through <c>notifyMailUpdate</c>.</summary>
    public void UpdateMailOrder(Dictionary<string, int>? mailIdToOrder) => Store?.UpdateMailOrder(mailIdToOrder);

    /// <summary>Empties the local database and fills it again from the service.</summary>
    public void clearDBAndUpdate() => Store?.clearDBAndUpdate();

    /// <summary>Makes the next page queries start from the newest mails again. Answered by <c>notifyGameResetTimeMarks</c>.</summary>
    public void resetTimeMarks() => Store?.OnReset();

    /// <summary>Has no effect; kept for existing game code.</summary>
    public void queryMailListDetailInfo(string[]? mailIds)
    {
    }
}
