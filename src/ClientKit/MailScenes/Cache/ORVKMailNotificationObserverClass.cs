/*
 * Translates the mail SDK's callbacks into named events on the shared CustomEventManager, so that
 * screens depend on event names and not on the SDK's observer interface. Callbacks that change
 * cached mails or types hand them to MailDataCache first and fire afterwards, because handlers
 * such as the older list screen read the cache while the event runs. The other callbacks forward
 * their result without touching the cache, or do nothing. All events leave through Fire.
 */
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>The observer of the test screens. It merges list results into <see cref="MailDataCache"/>, then fires each result as a named event.</summary>
public sealed class ORVKMailNotificationObserverClass : ORVKMailNotificationObserver, ORVKMailNotificationObserverCommon
{
    public static readonly string TAG = "ORVKMailNotificationObserverClass";

    private static MailDataCache Cache => MailDataCache.GetInstance();

    public void notifyGameMailStatisticsMessage(ORVKStatisticsMessage result) => Fire(CustomEventType.OnNotifyGameMailStatisticsMessage, result);

    public void notifyGameMailTypeList(ORVKMailUnreadInfo result)
    {
        // Stored before the event, since a handler of the type list may open the list screen,
        // which draws from the cache.
        Cache.SetMailTypes(result.mailTypeMap);
        Fire(CustomEventType.OnNotifyGameMailTypeList, result);
    }

    public void notifyGameTopOrderMailListMarks(ORVKMailListInfo result)
    {
        // The event below carries null, so its handlers have to read the merged mails from the
        // cache.
        Cache.onQueryTopOrderMailsCallBack(result.mailList);
        Fire(CustomEventType.RefreshMailListUI, null);
    }

    /// <summary>
    /// Unlike the variant with marks below, this result goes to the handlers only and leaves the
    /// cache as it is.
    /// </summary>
    public void notifyGameMailListBeforeTime(ORVKMailListInfo result) => Fire(CustomEventType.OnNotifyGameMailListBeforeTime, result);

    public void notifyGameMailListBeforeTimeMarks(ORVKMailListInfo result)
    {
        Cache.onQueryMailsCallBack(result.mailList);
        Fire(CustomEventType.OnNotifyGameMailListBeforeTimeMarks, result);
    }

    public void notifyGameMailDetailInfo(ORVKMailData? result)
    {
        // The result may be null here, and the event is fired even then; SimpleUIShow logs an
        // error for it.
        Cache.OnQueryGameMailDetailInfo(result);
        Fire(CustomEventType.OnNotifyGameMailDetailInfo, result);
    }

    public void notifyGameSendMail(ORVKMailSendResult result) => Fire(CustomEventType.OnNotifyGameSendMail, result);

    public void notifyMailUpdate(ORVKMailUpdateResult result)
    {
        // A null list reaches the cache as an empty one. The event still carries the original
        // result, so its handlers must expect a null list.
        Cache.onMailUpdateCallBack([.. result.mailList ?? []]);
        Fire(CustomEventType.OnNotifyMailUpdate, result);
    }

    public void notifyLockedMailList(ORVKMailLockList result)
    {
        Cache.onQueryLockedMailsCallBack([.. result.mailList ?? []]);
        Fire(CustomEventType.OnNotifyLockedMailList, result);
    }

    public void notifyUnRewardMailCount(ORVKMailUnRewardCountResult result) => Fire(CustomEventType.OnNotifyUnRewardMailCount, result);

    public void notifyModifyUserdata(ORVKModifyUserdataResult result) => Fire(CustomEventType.OnNotifyModifyUserdata, result);

    public void noQueryMailListResult(SerializableConfig.ORVKQueryMailListInfo result) => Fire(CustomEventType.OnQueryMailListResult, result);

    public void onDeleteMail(SerializableConfig.DeleteMailResponse result) => Fire(CustomEventType.OnNotifyGameDeleteMail, result);

    public void onDeleteMailIds(SerializableConfig.DeleteMailIdsResponse result) => Fire(CustomEventType.OnNotifyGameDeleteIdsMail, result);

    /// <summary>
    /// Sends the bare map instead of the whole result; MailListMini casts the data to a dictionary
    /// and would show zero for anything else.
    /// </summary>
    public void onRedPointCountMail(ORVKMailUnreadInfo result) => Fire(CustomEventType.OnRedPointCount, result.mailTypeMap);

    /// <summary>
    /// Fires nothing, so no screen can wait for an event from this callback.
    /// </summary>
    public void onGetMailData(SerializableConfig.MailResponse result) { }

    public void onGetMailContentResult(MailResultContent result) => Fire(CustomEventType.OnGetMailContent, result);

    public void onMarkAsReadResult(SerializableConfig.OperationResponse result) => Fire(CustomEventType.OnNotifyGameMarkAsRead, result);

    public void onLockMailResult(SerializableConfig.OperationResponse result) => Fire(CustomEventType.OnLockMailResult, result);

    public void onQueryMailListLockResult(SerializableConfig.ORVKQueryMailListLockInfo result) => Fire(CustomEventType.OnQueryMailListLockResult, result);

    public void notifyStartMailSDKInit() { }

    public void notifyFinishMailSDKInit() { }

    public void notifyGameResetTimeMarks() => Fire(CustomEventType.OnNotifyGameResetTimeMarks, null);

    private static void Fire(string name, object? data) => CustomEventManager.GetInstance().DispachEvent(name, data);
}
