namespace Plugins.ORVKStageMailSDK;

/// <summary>Receives the results of <see cref="ORVKMailNotificationObserver"/> as JSON text. An observer that implements both gets only the text.</summary>
public interface ORVKMailNotificationJsonObserver : ORVKMailNotificationObserverCommon
{
    void notifyGameMailStatisticsMessage(string json);
    void notifyGameMailTypeList(string json);
    void notifyGameTopOrderMailListMarks(string json);
    void notifyGameMailListBeforeTime(string json);
    void notifyGameMailListBeforeTimeMarks(string json);

    /// <summary>The text is an <see cref="ORVKMailDataResult"/>: the mail is under "data".</summary>
    void notifyGameMailDetailInfo(string json);
    void notifyGameSendMail(string json);
    void notifyMailUpdate(string json);
    void notifyLockedMailList(string json);
    void notifyUnRewardMailCount(string json);
    void notifyModifyUserdata(string json);
    void noQueryMailListResult(string json);
    void onDeleteMail(string json);
    void onDeleteMailIds(string json);
    void onRedPointCountMail(string json);
    void onGetMailData(string json);
    void onGetMailContentResult(string json);
    void onMarkAsReadResult(string json);
    void onLockMailResult(string json);
    void onQueryMailListLockResult(string json);
}
