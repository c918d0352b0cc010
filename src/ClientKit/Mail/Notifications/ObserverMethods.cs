using System.Collections.Frozen;
using static SerializableConfig;

namespace Plugins.ORVKStageMailSDK;

/// <summary>Maps a notification's name to the method it calls on each kind of observer.</summary>
internal static class ObserverMethods
{
    /// <summary>The one name that differs from its method, <c>onDeleteMailIds</c>.</summary>
    public const string DeleteMailIds = "OnNotifyGameDeleteIdsMail";

    private static readonly FrozenDictionary<string, Method> methods = new Dictionary<string, Method>
    {
        ["notifyStartMailSDKInit"] = Common(o => o.notifyStartMailSDKInit()),
        ["notifyFinishMailSDKInit"] = Common(o => o.notifyFinishMailSDKInit()),
        ["notifyGameResetTimeMarks"] = Common(o => o.notifyGameResetTimeMarks()),
        ["notifyGameMailStatisticsMessage"] = Result<ORVKStatisticsMessage>(o => o.notifyGameMailStatisticsMessage, o => o.notifyGameMailStatisticsMessage),
        ["notifyGameMailTypeList"] = Result<ORVKMailUnreadInfo>(o => o.notifyGameMailTypeList, o => o.notifyGameMailTypeList),
        ["notifyGameTopOrderMailListMarks"] = Result<ORVKMailListInfo>(o => o.notifyGameTopOrderMailListMarks, o => o.notifyGameTopOrderMailListMarks),
        ["notifyGameMailListBeforeTime"] = Result<ORVKMailListInfo>(o => o.notifyGameMailListBeforeTime, o => o.notifyGameMailListBeforeTime),
        ["notifyGameMailListBeforeTimeMarks"] = Result<ORVKMailListInfo>(o => o.notifyGameMailListBeforeTimeMarks, o => o.notifyGameMailListBeforeTimeMarks),
        ["notifyGameMailDetailInfo"] = Result<ORVKMailData>(o => o.notifyGameMailDetailInfo, o => o.notifyGameMailDetailInfo),
        ["notifyGameSendMail"] = Result<ORVKMailSendResult>(o => o.notifyGameSendMail, o => o.notifyGameSendMail),
        ["notifyMailUpdate"] = Result<ORVKMailUpdateResult>(o => o.notifyMailUpdate, o => o.notifyMailUpdate),
        ["notifyLockedMailList"] = Result<ORVKMailLockList>(o => o.notifyLockedMailList, o => o.notifyLockedMailList),
        ["notifyUnRewardMailCount"] = Result<ORVKMailUnRewardCountResult>(o => o.notifyUnRewardMailCount, o => o.notifyUnRewardMailCount),
        ["notifyModifyUserdata"] = Result<ORVKModifyUserdataResult>(o => o.notifyModifyUserdata, o => o.notifyModifyUserdata),
        ["noQueryMailListResult"] = Result<ORVKQueryMailListInfo>(o => o.noQueryMailListResult, o => o.noQueryMailListResult),
        ["onDeleteMail"] = Result<DeleteMailResponse>(o => o.onDeleteMail, o => o.onDeleteMail),
        ["onDeleteMailIds"] = Result<DeleteMailIdsResponse>(o => o.onDeleteMailIds, o => o.onDeleteMailIds),
        [DeleteMailIds] = Result<DeleteMailIdsResponse>(o => o.onDeleteMailIds, o => o.onDeleteMailIds),
        ["onRedPointCountMail"] = Result<ORVKMailUnreadInfo>(o => o.onRedPointCountMail, o => o.onRedPointCountMail),
        ["onGetMailData"] = Result<MailResponse>(o => o.onGetMailData, o => o.onGetMailData),
        ["onGetMailContentResult"] = Result<MailResultContent>(o => o.onGetMailContentResult, o => o.onGetMailContentResult),
        ["onMarkAsReadResult"] = Result<OperationResponse>(o => o.onMarkAsReadResult, o => o.onMarkAsReadResult),
        ["onLockMailResult"] = Result<OperationResponse>(o => o.onLockMailResult, o => o.onLockMailResult),
        ["onQueryMailListLockResult"] = Result<ORVKQueryMailListLockInfo>(o => o.onQueryMailListLockResult, o => o.onQueryMailListLockResult),
    }.ToFrozenDictionary();

    /// <summary>Returns null, with a warning, if no method belongs to the name.</summary>
    public static Method? Find(string name)
    {
        if (!methods.TryGetValue(name, out Method? method))
            ORVKMailSDKLog.LogWarning($"The mail notification {name} is dropped: no observer method belongs to it.");
        return method;
    }

    private static Method Common(Action<ORVKMailNotificationObserverCommon> call) => new((observer, _) => call(observer), (observer, _) => call(observer));

    private static Method Result<T>(Func<ORVKMailNotificationObserver, Action<T>> typed, Func<ORVKMailNotificationJsonObserver, Action<string>> text) =>
        new((observer, record) => typed(observer)((T)record!), (observer, json) => text(observer)(json));

    internal sealed record Method(Action<ORVKMailNotificationObserver, object?> WithRecord, Action<ORVKMailNotificationJsonObserver, string> WithJson);
}
