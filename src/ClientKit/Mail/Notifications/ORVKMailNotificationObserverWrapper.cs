using System.Runtime.CompilerServices;
using static SerializableConfig;

namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// Turns results into queued notifications for the game's observer. Callable from any thread. A JSON observer gets the record's text as it is now,
/// a typed observer the record itself; without an observer the result is dropped.
/// </summary>
public sealed class ORVKMailNotificationObserverWrapper(object? observer)
{
    public object? observer = observer;

    private volatile bool isClosed;

    /// <summary>How much an entry point logs.</summary>
    private enum Trace
    {
        None,
        Result,

        /// <summary>Also the kind of observer, or that there is none.</summary>
        Verbose,
    }

    /// <summary>Set when the SDK is destroyed; a thread that still holds this wrapper can then queue nothing for the next player.</summary>
    internal bool IsClosed => isClosed;

    public void notifyStartMailSDKInit()
    {
        ORVKMailSDKLog.Log("init mail sdk start!");
        Enqueue(nameof(notifyStartMailSDKInit), null, "");
    }

    public void notifyFinishMailSDKInit() => Enqueue(nameof(notifyFinishMailSDKInit), null, "");

    public void notifyGameResetTimeMarks()
    {
        if (observer != null)
            ORVKMailSDKLog.Log("enqueue notifyGameResetTimeMarks");
        Enqueue(nameof(notifyGameResetTimeMarks), null, "");
    }

    public void notifyGameMailStatisticsMessage(ORVKStatisticsMessage obj) => Raise(obj, Trace.Result);

    public void notifyGameMailDetailInfo(ORVKMailDataResult obj) => Raise(obj, Trace.Result);

    public void notifyGameTopOrderMailListMarks(ORVKMailListInfo obj) => Raise(obj, Trace.Result);

    public void notifyGameMailListBeforeTime(ORVKMailListInfo obj) => Raise(obj, Trace.Result);

    public void notifyGameMailListBeforeTimeMarks(ORVKMailListInfo obj) => Raise(obj, Trace.Result);

    public void notifyGameMailTypeList(ORVKMailUnreadInfo obj) => Raise(obj, Trace.Result);

    public void notifyGameSendMail(ORVKMailSendResult obj) => Raise(obj, Trace.Verbose);

    public void notifyLockedMailList(ORVKMailLockList obj) => Raise(obj, Trace.Result);

    public void notifyMailUpdate(ORVKMailUpdateResult obj) => Raise(obj, Trace.Verbose);

    public void notifyModifyUserdata(ORVKModifyUserdataResult obj) => Raise(obj, Trace.None);

    public void notifyUnRewardMailCount(ORVKMailUnRewardCountResult obj) => Raise(obj, Trace.Result);

    public void noQueryMailListResult(ORVKQueryMailListInfo obj) => Raise(obj, Trace.Verbose);

    public void noQueryMailListLockResult(ORVKQueryMailListLockInfo obj) =>
        Raise(obj, Trace.Verbose, name: nameof(ORVKMailNotificationObserver.onQueryMailListLockResult));

    public void onDeleteMail(DeleteMailResponse obj) => Raise(obj, Trace.Verbose);

    public void onDeleteMailIds(DeleteMailIdsResponse obj) => Raise(obj, Trace.Verbose, name: ObserverMethods.DeleteMailIds);

    public void onRedPointCountMail(ORVKMailUnreadInfo obj) => Raise(obj, Trace.None);

    public void onGetMailData(MailResponse obj) => Raise(obj, Trace.None);

    public void onGetMailContentResult(MailResultContent obj) => Raise(obj, Trace.None);

    public void onMarkAsReadResult(OperationResponse obj) => Raise(obj, Trace.None);

    public void onLockMailResult(OperationResponse obj) => Raise(obj, Trace.None);

    public void notifyGameMailDetailInfo(string json) => RaiseJson<ORVKMailDataResult>(json);

    /// <summary>No observer has a method of this name, so the notification is dropped at delivery.</summary>
    public void notifyGameMailListAfterTime(string json) => RaiseJson<ORVKMailListInfo>(json);

    public void notifyGameMailListBeforeTime(string json) => RaiseJson<ORVKMailListInfo>(json);

    public void notifyGameMailListBeforeTimeMarks(string json) => RaiseJson<ORVKMailListInfo>(json);

    public void notifyGameMailTypeList(string json) => RaiseJson<ORVKMailUnreadInfo>(json);

    public void notifyGameSendMail(string json) => RaiseJson<ORVKMailSendResult>(json);

    public void notifyLockedMailList(string json) => RaiseJson<ORVKMailLockList>(json);

    public void notifyMailUpdate(string json) => RaiseJson<ORVKMailUpdateResult>(json);

    public void notifyModifyUserdata(string json) => RaiseJson<ORVKModifyUserdataResult>(json);

    public void notifyUnRewardMailCount(string json) => RaiseJson<ORVKMailUnRewardCountResult>(json);

    public void noQueryMailListResult(string json) => RaiseJson<ORVKQueryMailListInfo>(json);

    internal void noQueryMailListResult(ORVKQueryMailListInfo obj, string json) => Raise(obj, Trace.Verbose, json);

    internal void noQueryMailListLockResult(ORVKQueryMailListLockInfo obj, string json) =>
        Raise(obj, Trace.Verbose, json, nameof(ORVKMailNotificationObserver.onQueryMailListLockResult));

    internal void Close() => isClosed = true;

    /// <param name="json">The record's text; null writes it.</param>
    private void Raise(object? record, Trace trace, string? json = null, [CallerMemberName] string name = "")
    {
        if (observer == null)
        {
            if (trace == Trace.Verbose)
                ORVKMailSDKLog.Log(name + " : the observer is null;");
            return;
        }

        // One serialisation serves both the log and a JSON observer.
        bool wantsJson = observer is ORVKMailNotificationJsonObserver;
        json ??= wantsJson || trace != Trace.None ? MailJson.Write(record) : "";
        if (trace != Trace.None)
            ORVKMailSDKLog.Log($"enqueue {name}:{json}");
        if (trace == Trace.Verbose)
        {
            string kind = wantsJson ? nameof(ORVKMailNotificationJsonObserver) : nameof(ORVKMailNotificationObserver);
            ORVKMailSDKLog.Log(name == nameof(notifyMailUpdate) ? $"enqueue {name} observer is {kind}:" : $"enqueue {name}: observer is {kind}");
        }

        Enqueue(name, record, json);
    }

    private void RaiseJson<T>(string json, [CallerMemberName] string name = "")
        where T : class
    {
        if (observer is ORVKMailNotificationJsonObserver)
            Enqueue(name, null, json);
        else if (observer != null && MailJson.ReadOrNull<T>(json) is { } record)
            Enqueue(name, record, json);
    }

    private void Enqueue(string name, object? record, string json)
    {
        IMailNotification? notification = observer switch
        {
            ORVKMailNotificationJsonObserver text => new MailCallBackBaseAction(name, json, text),
            ORVKMailNotificationObserver typed => new MailCallBackAction(name, record is ORVKMailDataResult detail ? detail.data : record, typed),
            _ => null,
        };
        if (notification != null && !isClosed)
            ORVKStageMailSDK.Instance.enqueue(notification, this);
    }
}
