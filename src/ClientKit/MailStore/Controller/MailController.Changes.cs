using static Plugins.ORVKStageMailSDK.EnumWCBFlag;
using static Plugins.ORVKStageMailSDK.MailDBDefinition;
using static Plugins.ORVKStageMailSDK.ORVKSDKConstant;

namespace Plugins.ORVKStageMailSDK;

// Read, delete, lock and order: each changes the mails on the service first, then in the database.
internal sealed partial class MailController
{
    private const string DeleteDestroyed = TAG + ":deleteMail error CheckDestory";

    // The calls in flight, or null. Immutable, so that the workers read them without a lock.
    public volatile MailSelection? mReadMailOp;
    public volatile MailSelection? mDeleteMailOp;
    public volatile MailLockChange? mLockMailOp;

    /// <summary>Marks mails read: scope 0 all, 1 those of the types, 2 those with the ids. Repeats until the service answers.</summary>
    public void markAsRead(int scope, int[]? mailTypes, string[]? mailIds)
    {
        if (!TryBegin(WCBFlag_markAsRead))
            return;
        if (mReadMailOp != null)
        {
            StoreLog.Error(TAG + ":markAsRead in execution");
            return;
        }

        var selection = new MailSelection(scope, mailTypes, mailIds);
        mReadMailOp = selection;
        Start(WCBFlag_markAsRead, nameof(markAsRead), markAsReadCallBack, operation => SendReadMark(operation, selection));
    }

    public void markAsReadCallBack(object? o) => Finish(WCBFlag_markAsRead, nameof(markAsReadCallBack), () =>
    {
        mReadMailOp = null;
        var reply = o as MailResultCmdMarkAsReadReceiveData;
        if (reply?.data?.list is { } mails)
        {
            notifyMailUpdateToGame(mails);
            notifyGameMailTypeList();
        }

        CustomEventManager.GetInstance().DispachEvent(CustomEventType.OnNotifyGameMarkAsRead, reply);
    });

    /// <summary>Deletes mails: scope 0 all, 1 those of the types, 2 those with the ids. Repeats until the service answers.</summary>
    public void DeleteMail(int scope, int[]? mailTypes, string[]? mailIds, bool excludeUnread, bool excludeLocked, bool excludeReward)
    {
        string inFlight = TAG + (mDeleteMailOp != null ? ":deleteMail in execution" : ":deleteMail error operatorExecuteFunctionSet");
        if (!TryBegin(WCBFlag_DeleteMail, whenInFlight: inFlight))
            return;
        var selection = new MailSelection(scope, mailTypes, mailIds);
        mDeleteMailOp = selection;
        Start(WCBFlag_DeleteMail, "deleteMail", deleteMailCallBack, operation => operation.IsOver ? Fail(DeleteDestroyed) : SendDelete(operation, scope switch
        {
            MailSelection.ScopeAll => operation.Database.GetAllMailIdList(excludeUnread, excludeLocked, excludeReward),
            MailSelection.ScopeTypes => operation.Database.GetMailIdListByTypes(selection.Types, excludeUnread, excludeLocked, excludeReward),
            MailSelection.ScopeIds => operation.Database.GetUnLockMailIds(selection.Ids, excludeUnread, excludeLocked, excludeReward),
            _ => [],
        }));
    }

    public void deleteMailCallBack(object? o) => Finish(WCBFlag_DeleteMail, nameof(deleteMailCallBack), () =>
    {
        mDeleteMailOp = null;
        var reply = o as MailResultCmdDeleteMailReceiveData;
        if (reply != null)
            notifyGameMailTypeList();
        if (Succeeded(reply) && !IsUIDebuging && reply.data?.delSuccList is { Count: > 0 } deletedIds)
            notifyMailUpdateToGame(deletedIds.ConvertAll(mailId => new ORVKMailData { mailId = mailId, isDel = true }));
        CustomEventManager.GetInstance().DispachEvent(CustomEventType.OnNotifyGameDeleteMail, reply);
    });

    /// <summary>Locks or unlocks mails. Repeats until the service answers.</summary>
    public void lockMail(string[]? mailIds, bool isUnlock)
    {
        if (!TryBegin(WCBFlag_lockMail, whenInFlight: mLockMailOp != null ? TAG + ":lockMail in execution" : null))
            return;
        var change = new MailLockChange([.. mailIds ?? []], isUnlock);
        mLockMailOp = change;
        Start(WCBFlag_lockMail, $"lockMail-isUnlock:{isUnlock}", lockMailCallBack, operation => SendLockChange(operation, change));
    }

    public void lockMailCallBack(object? o) => Finish(WCBFlag_lockMail, nameof(lockMailCallBack), () =>
    {
        mLockMailOp = null;
        DeliverChangedMails(nameof(lockMailCallBack), o as List<ORVKMailData>);
    });

    /// <summary>Sets the top order of mails, by mail id; 0 takes a mail out of the top order.</summary>
    public void UpdateMailOrder(Dictionary<string, int>? mailIdToOrder)
    {
        if (!CheckMailSDKEnable(bCheckInit: true) || mailIdToOrder is not { Count: > 0 } || !operatorExecuteFunctionSet(WCBFlag_UpdateMailOrder, bAdd: true))
            return;
        ILookup<bool, KeyValuePair<string, int>> byRange = mailIdToOrder.ToLookup(order => order.Value is >= byte.MinValue and <= byte.MaxValue);
        if (byRange[false].Any())
            StoreLog.Error($"{TAG}:UpdateMailOrder-err: an order is a number from 0 to {byte.MaxValue}: {MailJson.Write(byRange[false].ToDictionary())}");
        Dictionary<string, int> orders = byRange[true].ToDictionary();
        Start(WCBFlag_UpdateMailOrder, nameof(UpdateMailOrder), UpdateMailOrderCallBack, operation => SendOrders(operation, orders));
    }

    public void UpdateMailOrderCallBack(object? o) => Finish(WCBFlag_UpdateMailOrder, nameof(UpdateMailOrderCallBack),
        () => DeliverChangedMails(nameof(UpdateMailOrderCallBack), o as List<ORVKMailData>));

    /// <summary>Whether a lock, not an unlock, is in flight, and for which ids.</summary>
    public bool LockingMailInfo(out string[]? mailIdList)
    {
        mailIdList = mLockMailOp is { IsUnlock: false } change ? change.MailIds : null;
        return mailIdList != null;
    }

    /// <summary>Whether a delete is in flight. With neither types nor ids it covers all mails.</summary>
    public bool MailDeletingInfo(out int[]? mailTypeList, out string[]? mailIdList)
    {
        MailSelection? deleting = mDeleteMailOp;
        mailTypeList = deleting?.Types;
        mailIdList = deleting?.Ids;
        return deleting?.Scope is MailSelection.ScopeAll or MailSelection.ScopeTypes or MailSelection.ScopeIds;
    }

    public bool mailIsDeleting(int mailType, string? mailId) => mDeleteMailOp?.Covers(mailType, mailId) == true;

    /// <summary>Takes the types that are being deleted out of <paramref name="types"/>. False when all mails are being deleted.</summary>
    private bool TryLeaveOutDeleting(ref int[]? types, out string[]? deletingIds)
    {
        bool isDeleting = MailDeletingInfo(out int[]? deletingTypes, out deletingIds);
        if (deletingTypes != null)
            types = types?.Except(deletingTypes).ToArray();
        return !isDeleting || deletingTypes != null || deletingIds != null;
    }

    /// <summary>Read and delete carry their status beside "param"; a lock carries it inside.</summary>
    private Dictionary<string, object?> StatusRequest(string cmd, List<string> mailIds)
    {
        Dictionary<string, object?> request = getCommonParameterByCmd(cmd);
        request["status"] = "1";
        request["param"] = new Dictionary<string, object?> { ["mailIdList"] = mailIds };
        return request;
    }

    private object? SendReadMark(StoreOperation operation, MailSelection selection)
    {
        int[]? types = selection.Types;
        if (operation.IsOver || !TryLeaveOutDeleting(ref types, out string[]? deletingIds))
            return null;
        MailDBManager database = operation.Database;
        List<string> mailIds = selection.Scope switch
        {
            MailSelection.ScopeAll => [.. database.getAllUnreadMailIdList(isUnread: true).Except(deletingIds ?? [])],
            MailSelection.ScopeTypes => database.getUnreadMailIdListByTypes(types, isUnread: true),
            MailSelection.ScopeIds => [.. selection.Ids!.Except(deletingIds ?? []).Where(mailId => !database.getMailReadStatus(mailId))],
            _ => [],
        };
        if (operation.IsOver)
            return null;
        if (mailIds.Count == 0)
            return Fail(TAG + ":markAsRead-err: 筛选后没发现未读邮件");

        return operation.Send<MailResultCmdMarkAsReadReceiveData>(StatusRequest(CMD_UPDATE_READ_STATUS, mailIds), HttpClient.UntilAnswered, reply =>
        {
            if (operation.IsOver)
                return null;
            if (!Succeeded(reply))
            {
                StoreLog.Error($"{TAG}:markAsRead-err:mHttpClient.readMail failed--result={MailJson.Write(reply)}");
                return reply;
            }

            database.readMails(mailIds);
            reply.data = new MailCmdMarkAsReadReceiveData { list = database.getMailInfosById(mailIds) };
            return reply;
        });
    }

    private object? SendDelete(StoreOperation operation, List<string> chosenIds)
    {
        if (operation.IsOver)
            return Fail(DeleteDestroyed);
        LockingMailInfo(out string[]? lockingIds);
        List<string> mailIds = [.. chosenIds.Except(lockingIds ?? [])];
        if (mailIds.Count == 0)
            return Fail(TAG + ":deleteMail-err: 筛选后没发现可删除邮件");

        return operation.Send<MailResultCmdDeleteMailReceiveData>(StatusRequest(CMD_UPDATE_DELETE_STATUS, mailIds), HttpClient.UntilAnswered, reply =>
        {
            if (operation.IsOver)
                return Fail(DeleteDestroyed);
            StoreLog.Event("DeleteMail result:" + MailJson.Write(reply));
            if (!Succeeded(reply))
            {
                StoreLog.Error($"{TAG}:deleteMail- failed--result={MailJson.Write(reply)}");
                return reply;
            }

            if (reply.data == null)
                return Fail(TAG + ":deleteMail-err:the reply does not say which mails were deleted.");
            List<string> deletedIds = reply.data.delSuccList ??= [];
            operation.Database.deleteMails(deletedIds, forGood: true);
            // A pushed mail that still waits for its content would be stored again by the next pass.
            operation.Run.PendingMails.Remove(deletedIds);
            StoreLog.Event($"{TAG}:deleteMail- Success--delSuccList={MailJson.Write(reply.data.delSuccList)}");
            return reply;
        });
    }

    private object? SendLockChange(StoreOperation operation, MailLockChange change)
    {
        if (operation.IsOver)
            return null;
        List<string> mailIds = [.. change.MailIds.Distinct()];
        List<string> changingIds = [.. operation.Database.getMailInfosById(mailIds)
            .Where(mail => mail.isLock == change.IsUnlock && !mailIsDeleting(mail.mailType, mail.mailId))
            .Select(mail => mail.mailId)];
        if (operation.IsOver)
            return null;
        if (changingIds.Count == 0)
            return Fail($"{TAG}:lockMail-筛选后没发现可以进行此操作(加锁或者解锁)的邮件--isUnlock:{change.IsUnlock}");

        var param = new Dictionary<string, object?> { ["mailIdList"] = changingIds, ["status"] = change.IsUnlock ? "0" : "1" };
        return operation.Send<MailResult>(Request(CMD_UPDATE_LOCK_STATUS, param), HttpClient.UntilAnswered, reply =>
        {
            if (operation.IsOver)
                return null;
            if (!Succeeded(reply))
                return Fail($"{TAG}:lockMail-err:failed--result={MailJson.Write(reply)}, isUnlock:{change.IsUnlock}");
            if (change.IsUnlock)
                operation.Database.unLockMails(changingIds);
            else
                operation.Database.lockMails(changingIds);
            return operation.Database.getMailInfosById(mailIds);
        });
    }

    private object? SendOrders(StoreOperation operation, Dictionary<string, int> orders)
    {
        if (operation.IsOver)
            return null;
        Dictionary<string, int> changing = operation.Database.getMailFiledValues([.. orders.Keys], [MAIL_COLUMN_ORDER, MAIL_COLUMN_MAIL_TYPE])
            .Where(row => orders[row.Key] != (byte)row.Value[MAIL_COLUMN_ORDER] && !mailIsDeleting((int)row.Value[MAIL_COLUMN_MAIL_TYPE], row.Key))
            .ToDictionary(row => row.Key, row => orders[row.Key]);
        if (operation.IsOver)
            return null;
        if (changing.Count == 0)
            return Fail(TAG + ":UpdateMailOrder-err: 筛选后没可修改的邮件");

        return operation.Send<MailResult>(Request(CMD_UPDATE_MAIL_ORDER, changing), 0, reply =>
        {
            if (operation.IsOver)
                return null;
            if (!Succeeded(reply))
                return Fail($"{TAG}:UpdateMailOrder-err:mHttpClient.{CMD_UPDATE_MAIL_ORDER} failed--result={MailJson.Write(reply)}");
            operation.Database.UpdateMailFiledValues(
                changing.ToDictionary(order => order.Key, order => new List<KeyValuePair<string, object>> { new(MAIL_COLUMN_ORDER, order.Value) }));
            return operation.Database.getMailInfosById([.. changing.Keys]);
        });
    }

    private void DeliverChangedMails(string callbackName, List<ORVKMailData>? mails)
    {
        if (mails == null)
            return;
        StoreLog.Error(callbackName + " notifyMailUpdateToGame");
        notifyMailUpdateToGame(mails);
    }
}
