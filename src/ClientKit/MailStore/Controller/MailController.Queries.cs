using static Plugins.ORVKStageMailSDK.EnumWCBFlag;
using MailLists = System.Collections.Generic.Dictionary<int, System.Collections.Generic.List<Plugins.ORVKStageMailSDK.ORVKMailData>>;

namespace Plugins.ORVKStageMailSDK;

internal sealed partial class MailController
{
    private const string QueryRule = "--------------------------------------------------------------------------------------------------------";
    private const string PageCall = "notifyGameMailListBeforeTimeMarks";
    private const string TopOrderCall = "notifyGameTopOrderMailListMarks";
    private const string PageError = "queryMailListBeforeTimeMarks err : ";
    private const string LockedListNotReady = TAG + ":queryLockedMailList error CheckMailSDKEnable";
    private const string DetailDestroyed = "queryMailDetailInfo err : CheckDestory!";
    private const string RewardCountError = TAG + ":queryUnRewardMailCount-err:";

    /// <summary>The next page of each type, newest first; on request behind the type's top-order mails, which come once per start.</summary>
    public void queryMailListBeforeTimeMarks(int[]? mailTypes, int count, string? mark, bool bGetTopOrderMail)
    {
        if (!TryBegin(WCBFlag_queryMailListBeforeTimeMarks))
            return;
        StoreLog.Info($"{TAG}:queryMailListBeforeTimeMarks--mailTypes is {MailJson.Write(mailTypes)}{QueryRule}");
        int[]? types = mailTypes?.ToArray();
        Start(WCBFlag_queryMailListBeforeTimeMarks, PageCall, queryMailListBeforeTimeMarksCallBack,
            operation => ReadPages(operation, types, count, mark, bGetTopOrderMail));
    }

    public void queryMailListBeforeTimeMarksCallBack(object? o) =>
        Finish(WCBFlag_queryMailListBeforeTimeMarks, nameof(queryMailListBeforeTimeMarksCallBack), () => DeliverLists(PageCall, o));

    public void queryTopOrderMailListMarks(int[]? mailTypes, string? mark)
    {
        if (!CheckMailSDKEnable(bCheckInit: true))
            return;
        if (!operatorExecuteFunctionSet(WCBFlag_queryTopOrderMailListMarks, bAdd: true))
        {
            StoreLog.Info("queryTopOrderMailListMarks err:operatorExecuteFunctionSet");
            return;
        }

        StoreLog.Info($"{TAG}:queryTopOrderMailListMarks--mailTypes is {MailJson.Write(mailTypes)}{QueryRule}");
        int[]? types = mailTypes?.ToArray();
        Start(WCBFlag_queryTopOrderMailListMarks, nameof(queryTopOrderMailListMarks), queryTopOrderMailListMarksCallBack, operation =>
        {
            if (!operation.IsOver && TryLeaveOutDeleting(ref types, out string[]? deletingIds))
                return new ORVKMailListInfo { mailTypes = types, mailList = ReadTopOrder(operation, types, deletingIds), mark = mark };
            StoreLog.Info("queryTopOrderMailListMarks err:" + (operation.IsOver ? "CheckDestory" : "deleteing"));
            return null;
        });
    }

    public void queryTopOrderMailListMarksCallBack(object? o) =>
        Finish(WCBFlag_queryTopOrderMailListMarks, nameof(queryTopOrderMailListMarksCallBack), () => DeliverLists(TopOrderCall, o));

    /// <summary>Hands lists to the observer call that <paramref name="funName"/> names; any other name calls nothing.</summary>
    public void notifyMailListToGame(string funName, int[]? mailTypes, MailLists? mailList, string? mark) =>
        StoreLog.Catch(TAG + ":notifyMailListToGame-err:", () =>
        {
            StoreLog.Info(mailList == null ? $"funName : {funName} ,mailList is null: " : $"funName : {funName} ,mailList count : {mailList.Count}");
            foreach (List<ORVKMailData> mails in (mailList ?? []).Values)
                RemoveDeleted(mails);
            var info = new ORVKMailListInfo { mailTypes = mailTypes, mailList = mailList, mark = mark };
            if (funName == PageCall)
                Observer.notifyGameMailListBeforeTimeMarks(info);
            else if (funName == TopOrderCall)
                Observer.notifyGameTopOrderMailListMarks(info);
            else if (funName == "notifyGameMailListBeforeTime")
                Observer.notifyGameMailListBeforeTime(info);
            foreach (List<ORVKMailData> mails in (mailList ?? []).Values)
                SetSendMaxCreatTime(mails);
        });

    /// <summary>The next page of the locked mails of all types.</summary>
    public void queryLockedMailList(int count)
    {
        if (!TryBegin(WCBFlag_queryLockedMailList, LockedListNotReady, TAG + ":queryLockedMailList error operatorExecuteFunctionSet"))
            return;
        Start(WCBFlag_queryLockedMailList, nameof(queryLockedMailList), queryLockedMailListCallBack, operation =>
        {
            Dictionary<int, long> marks = mTimeMarks;
            if (operation.IsOver)
                return Fail(LockedListNotReady);
            LockingMailInfo(out string[]? lockingIds);
            int locked = ORVKStageMailSDK.mLockedMailType;
            return operation.Database.getMailListBeforeTimeMarks([locked], marks, count, lockingIds).GetValueOrDefault(locked);
        });
    }

    public void queryLockedMailListCallBack(object? o) => Finish(WCBFlag_queryLockedMailList, nameof(queryLockedMailListCallBack), () =>
    {
        List<ORVKMailData> mails = o as List<ORVKMailData> ?? [];
        RemoveDeleted(mails);
        Observer.notifyLockedMailList(new ORVKMailLockList { mailList = [.. mails] });
        SetSendMaxCreatTime(mails);
    });

    /// <summary>One mail with its content, which is fetched unless it is stored. The game gets null for an unknown mail or a failed fetch.</summary>
    public void queryMailDetailInfo(string mailId, long mailRoleId)
    {
        if (!TryBegin(WCBFlag_queryMailDetailInfo, "queryMailDetailInfo err : mail is disable!"))
            return;
        long role = mailRoleId > 0 ? mailRoleId : roleId;
        Start(WCBFlag_queryMailDetailInfo, nameof(queryMailDetailInfo), queryMailDetailInfoCallBack, operation => ReadDetail(operation, mailId, role));
    }

    public void queryMailDetailInfoCallBack(object? o) => Finish(WCBFlag_queryMailDetailInfo, nameof(queryMailDetailInfoCallBack), () =>
    {
        ORVKMailData? mail = o is ORVKMailData found && mDBManager?.IsDeleted(found.mailId) != true ? found : null;
        Observer.notifyGameMailDetailInfo(new ORVKMailDataResult { data = mail });
        SetSendMaxCreatTime(mail);
    });

    public void queryUnRewardMailCount(int[]? mailTypes, bool isUnReward, string? mark)
    {
        if (!TryBegin(WCBFlag_queryUnRewardMailCount, whenInFlight: RewardCountError + "operatorExecuteFunctionSet"))
            return;
        int[]? types = mailTypes?.ToArray();
        var result = new ORVKMailUnRewardCountResult { mailTypes = types, isUnReward = isUnReward, mark = mark };
        Start(WCBFlag_queryUnRewardMailCount, nameof(queryUnRewardMailCount), queryUnRewardMailCountCallBack, operation =>
        {
            operation.ResultSoFar = result;
            if (!operation.IsOver && TryLeaveOutDeleting(ref types, out string[]? deletingIds))
                result.count = operation.Database.getUnRewardMailCount(types, isUnReward, deletingIds);
            else
                StoreLog.Error(RewardCountError + (operation.IsOver ? "CheckDestory" : "deleteing"));
            return result;
        });
    }

    public void queryUnRewardMailCountCallBack(object? o) => Finish(WCBFlag_queryUnRewardMailCount, nameof(queryUnRewardMailCountCallBack),
        () => Observer.notifyUnRewardMailCount((ORVKMailUnRewardCountResult)o!));

    public void resetTimeMarks() => OnReset();

    // The lock spans the read, or two queries at once would deliver the same mails.
    private static MailLists ReadTopOrder(StoreOperation operation, int[]? types, string[]? deletingIds)
    {
        lock (operation.Run.TopOrderMailTypes)
            return operation.Database.getTopOrderMailList(types, operation.Run.TopOrderMailTypes, deletingIds);
    }

    private static object? FillPageContents(StoreOperation operation, MailLists lists, MailResultContent? reply)
    {
        if (operation.IsOver)
            return Fail(PageError + "Destory.");
        if (Succeeded(reply))
        {
            operation.Database.insertMailContents(FillContents(lists.Values.SelectMany(mails => mails), reply));
        }
        else
        {
            // resetTimeMarks brings the pages back, but the top-order mails would come only after the next login.
            lock (operation.Run.TopOrderMailTypes)
                operation.Run.TopOrderMailTypes.RemoveAll(type => lists.GetValueOrDefault(type)?.Exists(mail => mail.order > 0) == true);
            lists.Clear();
            StoreLog.Error($"{TAG}:queryMailListBeforeTimeMarks-err:mHttpClient.getMailContent failed--result={MailJson.Write(reply)}");
        }

        return operation.ResultSoFar;
    }

    private object? ReadPages(StoreOperation operation, int[]? types, int count, string? mark, bool withTopOrder)
    {
        // Read before the test: once the run is over, the field may hold the next role's marks.
        Dictionary<int, long> marks = mTimeMarks;
        if (operation.IsOver)
            return Fail(PageError + "mail is Destory.");
        if (!TryLeaveOutDeleting(ref types, out string[]? deletingIds))
            return Fail(PageError + "delete all not finished.");
        MailLists lists = withTopOrder ? ReadTopOrder(operation, types, deletingIds) : [];
        foreach ((int type, List<ORVKMailData> page) in operation.Database.getMailListBeforeTimeMarks(types, marks, count, deletingIds))
        {
            if (!lists.TryAdd(type, page))
                lists[type].AddRange(page);
        }

        if (operation.IsOver)
            return Fail(PageError + "Destory.");
        operation.ResultSoFar = new ORVKMailListInfo { mailTypes = types, mailList = lists, mark = mark };
        if (!ConfigManager.mGameConfig.needContent)
            return operation.ResultSoFar;
        List<string> contentIds = MissingContentIds(lists.Values.SelectMany(mails => mails));
        if (contentIds.Count > 0)
            return operation.FetchContents(contentIds, reply => FillPageContents(operation, lists, reply));
        StoreLog.Error(PageError + "mailContentIdList count < 0.");
        return operation.ResultSoFar;
    }

    private void DeliverLists(string call, object? result)
    {
        if (result is ORVKMailListInfo info)
            notifyMailListToGame(call, info.mailTypes, info.mailList, info.mark);
    }

    private object? ReadDetail(StoreOperation operation, string mailId, long mailRoleId)
    {
        if (operation.IsOver)
            return null;
        ORVKMailData? mail = operation.Database.getMailInfoById(mailId);
        StoreLog.Info($"queryMailDetailInfo--mailRoleId is {mailRoleId}---this.roleId is {roleId}");
        if (mail == null || mailIsDeleting(mail.mailType, mailId))
            return null;
        if (LacksContent(mail))
            mail.content = operation.Database.getMailContent(mailId);
        if (operation.IsOver)
            return Fail(DetailDestroyed);
        if (!LacksContent(mail))
            return mail;

        return operation.FetchContents([mail.contentId], reply =>
        {
            operation.ResultSoFar = mail;
            if (operation.IsOver)
                return Fail(DetailDestroyed);
            if (!Succeeded(reply))
                return Fail($"{TAG}:queryMailDetailInfo-err:mHttpClient.getMailContent failed--result={MailJson.Write(reply)}");
            FillContents([mail], reply).ForEach(operation.Database.insertMailContent);
            return mail;
        });
    }
}
