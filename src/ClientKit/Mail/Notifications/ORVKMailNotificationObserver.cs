namespace Plugins.ORVKStageMailSDK;

/// <summary>Receives mail results as records, which then belong to the game. A record with a <c>retCode</c> can also report a refusal.</summary>
public interface ORVKMailNotificationObserver : ORVKMailNotificationObserverCommon
{
    void notifyGameMailStatisticsMessage(ORVKStatisticsMessage obj);
    void notifyGameMailTypeList(ORVKMailUnreadInfo unreadInfo);
    void notifyGameTopOrderMailListMarks(ORVKMailListInfo mailListInfo);
    void notifyGameMailListBeforeTime(ORVKMailListInfo mailListInfo);
    void notifyGameMailListBeforeTimeMarks(ORVKMailListInfo mailListInfo);

    /// <summary>The mail is null when the local store doesn't have it.</summary>
    void notifyGameMailDetailInfo(ORVKMailData? mailData);
    void notifyGameSendMail(ORVKMailSendResult result);

    /// <summary>New or changed mails, newest first.</summary>
    void notifyMailUpdate(ORVKMailUpdateResult result);
    void notifyLockedMailList(ORVKMailLockList mailLockList);
    void notifyUnRewardMailCount(ORVKMailUnRewardCountResult result);
    void notifyModifyUserdata(ORVKModifyUserdataResult result);

    /// <summary>The page that <c>QueryMailList</c> asked for.</summary>
    void noQueryMailListResult(SerializableConfig.ORVKQueryMailListInfo json);
    void onDeleteMail(SerializableConfig.DeleteMailResponse json);
    void onDeleteMailIds(SerializableConfig.DeleteMailIdsResponse json);

    /// <summary>The unread counts, pushed by the service after login and after every change of the mailbox.</summary>
    void onRedPointCountMail(ORVKMailUnreadInfo result);
    void onGetMailData(SerializableConfig.MailResponse obj);
    void onGetMailContentResult(MailResultContent obj);
    void onMarkAsReadResult(SerializableConfig.OperationResponse obj);
    void onLockMailResult(SerializableConfig.OperationResponse obj);
    void onQueryMailListLockResult(SerializableConfig.ORVKQueryMailListLockInfo obj);
}
