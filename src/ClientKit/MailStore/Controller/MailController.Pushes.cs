using System.Text.Json.Nodes;
using Engine.Application;
using static Plugins.ORVKStageMailSDK.ORVKSDKConstant;

namespace Plugins.ORVKStageMailSDK;

// Pushes wait in two tables. One pass at a time per table fetches what is missing, stores it and hands the mails to the game.
internal sealed partial class MailController
{
    private const string PushError = TAG + ":onMailUpdate-err:";
    private const string PushContentError = TAG + ":notifyGameMailListBeforeTimeMarks-GetContentFromCDN ";

    /// <summary>Takes mails that were pushed whole. Any thread; before start-up has ended they wait for it.</summary>
    public void onMailUpdate(List<ORVKMailData>? mailList) => WhenStarted(TAG + ":MailSDK is disable!", () =>
    {
        if (mailList is { Count: > 0 })
            AddPending(mailList.Select(mail => (mail?.mailId, mail)));
        else
            StoreLog.Info("mailList is null or count = 0.");
    }).Forget();

    /// <summary>Takes the ids of changed mails. Any thread; before start-up has ended they wait for it.</summary>
    public void onMailUpdate(List<string>? mailIdList)
    {
        StoreLog.Info("onMailUpdate");
        WhenStarted(TAG + ":onMailUpdate MailSDK is disable!", () =>
        {
            if (mailIdList is { Count: > 0 })
                AddPending(mailIdList.Select(mailId => ((string?)mailId, (ORVKMailData?)null)));
        }).Forget();
    }

    /// <summary>Takes a global notice: a server has new mails since the time "s". Any thread; before start-up has ended it is dropped.</summary>
    public void onMailUpdate(JsonObject? jobj) => StoreLog.Catch(PushError, () =>
    {
        StoreRun current = run;
        if (jobj == null || !CheckMailSDKEnable(bCheckInit: true) || current.IsOver)
            return;
        string since = jobj["s"]?.ToString() ?? throw new InvalidDataException("The global notice has no \"s\".");
        lock (current.GlobalNotices)
            current.GlobalNotices.Add(since, jobj);
        LoadNewGlobalMail();
    });

    /// <summary>Starts a pass over the pending mails, unless there are none or one is under way.</summary>
    public void LoadNewUpdateMail()
    {
        StoreRun current = run;
        if (CheckMailSDKEnable(bCheckInit: true) && !current.IsOver && current.PendingMails.TryBeginPass())
            mMailThread.QueueUserWorkItem(FirstStep(current, nameof(LoadNewUpdateMail), LoadNewUpdateMailCallBack, CompletePendingMails));
    }

    public void LoadNewUpdateMailCallBack(object? o) => StoreLog.Catch(TAG + ":LoadNewUpdateMailCallBack-err:", () =>
    {
        bool isReady = CheckMailSDKEnable(bCheckInit: true) && !isDestroy;
        List<ORVKMailData> completed = isReady ? CompleteMailsOf(o) : [];
        int delaySeconds = mNewUpdateMailList.EndPass(completed);
        if (!isReady)
            return;
        DeliverPushedMails(completed);
        if (delaySeconds == 0)
            LoadNewUpdateMail();
        else
            LoadNewUpdateMailAfter(delaySeconds).Forget();
    });

    /// <summary>Starts a pass for the first pending global notice, unless there is none or one is under way.</summary>
    public void LoadNewGlobalMail()
    {
        StoreRun current = run;
        if (!CheckMailSDKEnable(bCheckInit: true) || current.IsOver)
            return;
        lock (current.GlobalNotices)
        {
            if (current.IsFetchingGlobalMails || current.GlobalNotices.Count == 0)
                return;
            current.IsFetchingGlobalMails = true;
        }

        mMailThread.QueueUserWorkItem(FirstStep(current, nameof(LoadNewGlobalMail), LoadNewGlobalMailCallback, FetchGlobalMails));
    }

    public void LoadNewGlobalMailCallback(object? o) => StoreLog.Catch(TAG + ":LoadNewGlobalMailCallback-err:", () =>
    {
        lock (mNewUpdateMailJObjList)
            run.IsFetchingGlobalMails = false;
        if (!CheckMailSDKEnable(bCheckInit: true) || isDestroy)
            return;
        DeliverPushedMails(CompleteMailsOf(o));
        LoadNewGlobalMail();
    });

    /// <summary>Sorts the list in place, newest first, and hands it to the game. Main thread.</summary>
    public void notifyMailUpdateToGame(List<ORVKMailData> mailList) => StoreLog.Catch(TAG + ":notifyMailUpdateToGame-err:", () =>
    {
        if (isDestroy)
            return;
        RemoveDeleted(mailList);
        mailList.Sort((a, b) => b.createTime.CompareTo(a.createTime));
        Observer.notifyMailUpdate(new ORVKMailUpdateResult { mailList = [.. mailList] });
        SetSendMaxCreatTime(mailList);
    });

    /// <summary>The mails of a reply that have an id.</summary>
    public static List<ORVKMailData> ReceivedMails(MailResultNewList reply) => reply.data?.mailList?.FindAll(mail => !string.IsNullOrEmpty(mail?.mailId)) ?? [];

    /// <summary>A game that wants contents gets a mail only once it has one.</summary>
    private static List<ORVKMailData> CompleteMailsOf(object? passResult) =>
        (passResult as List<ORVKMailData>)?.FindAll(mail => !ConfigManager.mGameConfig.needContent || !LacksContent(mail)) ?? [];

    /// <summary>Takes out of a result what the player has deleted while it was on its way.</summary>
    private void RemoveDeleted(List<ORVKMailData> mails) => mails.RemoveAll(mail => !mail.isDel && mDBManager?.IsDeleted(mail.mailId) == true);

    private static string FetchFailed(string command, MailResult? reply) => $"{TAG}:LoadNewUpdateMail {command} is failed--result={MailJson.Write(reply)}";

    private static void FetchPushedContents(StoreRun run, List<ORVKMailData> mails)
    {
        List<string> contentIds = [.. MissingContentIds(mails).Distinct()];
        if (contentIds.Count == 0)
            return;
        MailResultContent? reply = run.Http.getMailsContentSync(contentIds);
        if (!Succeeded(reply))
        {
            StoreLog.Error($"{PushContentError}获取正文失败, 正文id:{MailJson.Write(contentIds)}");
            return;
        }

        if (reply.data!.Count != contentIds.Count)
            StoreLog.Error($"{PushContentError}未获取到正文的正文id:{MailJson.Write(contentIds.Except(reply.data.Keys).ToArray())}");
        run.Database.insertMailContents(FillContents(mails, reply));
    }

    private static object? StoreFetchedContents(StoreOperation operation, List<ORVKMailData> mails, List<string> contentIds, MailResultContent? reply)
    {
        if (operation.IsOver)
            return null;
        if (Succeeded(reply))
        {
            operation.Database.insertMailContents(FillContents(mails, reply));
            return mails;
        }

        StoreLog.Error($"{FetchFailed(CMD_GET_MAIL_CONTENT, reply)}, mailIdtoContentId:{MailJson.Write(contentIds)}");
        return mails;
    }

    private async Task WhenStarted(string disabledLine, Action addPending)
    {
        if (!isEnable || isDestroy)
        {
            StoreLog.Error(isEnable ? TAG + ":onMailUpdate,MailSDK is Destroyed!" : disabledLine);
            return;
        }

        if (!isInited)
        {
            StoreLog.Info(TAG + ":onMailUpdate,await initOver");
            long pushedRole = roleId;
            await Await.MainThread();
            await Await.Until(() => isInited || roleId != pushedRole);
            if (roleId != pushedRole)
                return;
        }

        StoreLog.Catch(PushError, addPending);
    }

    private void AddPending(IEnumerable<(string? MailId, ORVKMailData? Mail)> pushed)
    {
        PendingMails pending = mNewUpdateMailList;
        foreach ((string? mailId, ORVKMailData? mail) in pushed)
        {
            if (string.IsNullOrEmpty(mailId))
                StoreLog.Error(PushError + "a pushed mail has no id.");
            else if (!pending.TryAdd(mailId, mail))
                StoreLog.Error("onMailUpdate already add key : " + mailId);
        }

        StoreLog.Info($"LoadNewUpdateMail mNewUpdateMailList count = {pending.Count}");
        StoreLog.Info("LoadNewUpdateMail");
        LoadNewUpdateMail();
    }

    private async Task LoadNewUpdateMailAfter(int seconds)
    {
        StoreRun current = run;
        int passesBefore = current.PendingMails.PassCount;
        await Await.RealSeconds(seconds);
        if (!current.IsOver && current.PendingMails.PassCount == passesBefore)
            LoadNewUpdateMail();
    }

    private object? CompletePendingMails(StoreOperation operation)
    {
        if (operation.IsOver)
            return null;
        (List<ORVKMailData> mails, List<string> mailIds) = operation.Run.PendingMails.TakeWork();
        if (mailIds.Count > 0)
            return FetchMails(operation, Request(CMD_GET_UPDATED_MAIL_LIST, new GetUpdateMailListParam(mailIds)), mailIds);

        operation.ResultSoFar = mails;
        AdvanceStatisticsScan(mails, TimeHelper.ClientNow());
        operation.Database.insertMails(mails);
        if (!operation.IsOver && ConfigManager.mGameConfig.needContent)
            FetchPushedContents(operation.Run, mails);
        return mails;
    }

    private object? FetchGlobalMails(StoreOperation operation)
    {
        if (operation.IsOver)
            return null;
        string since;
        JsonObject notice;
        lock (operation.Run.GlobalNotices)
        {
            (since, notice) = operation.Run.GlobalNotices.GetAt(0);
            operation.Run.GlobalNotices.RemoveAt(0);
        }

        Json.TryReadWhole(since, out long fromTime);
        Dictionary<string, object?> request = Request(CMD_GET_UPDATED_MAIL_LIST, new GetUpdateMailListParam { fromTime = fromTime });
        request["serverId"] = Json.TryReadWhole(notice["serverId"]?.ToString(), out int serverId)
            ? serverId : throw new InvalidDataException("The global notice has no readable \"serverId\".");
        return FetchMails(operation, request, mailIds: null);
    }

    /// <summary>The rest of a pass that asks the service for mails. <paramref name="mailIds"/> is null for a global notice.</summary>
    private object FetchMails(StoreOperation operation, Dictionary<string, object?> request, List<string>? mailIds) =>
        operation.Send<MailResultNewList>(request, 0, reply =>
        {
            if (operation.IsOver)
                return null;
            if (!Succeeded(reply))
                return Fail($"{FetchFailed(CMD_GET_UPDATED_MAIL_LIST, reply)}, mailList:{MailJson.Write(mailIds)}");
            List<ORVKMailData> mails = ReceivedMails(reply);
            if (mailIds != null)
                StoreLog.Info($"{CMD_GET_UPDATED_MAIL_LIST},mailList {MailJson.Write(mails)}");
            operation.Database.insertMails(mails);
            if (operation.IsOver)
                return null;
            operation.ResultSoFar = mails;
            AdvanceStatisticsScan(mails, TimeHelper.ClientNowUTC());
            List<string> contentIds = ConfigManager.mGameConfig.needContent ? MissingContentIds(mails) : [];
            return contentIds.Count == 0 ? mails : operation.FetchContents(contentIds, contents =>
            {
                object? result = StoreFetchedContents(operation, mails, contentIds, contents);
                if (mailIds != null)
                    StoreLog.Error("finally LoadNewUpdateMailCallBack");
                return result;
            });
        });

    private void DeliverPushedMails(List<ORVKMailData> mails)
    {
        if (mails.Count == 0)
            return;
        notifyGameMailTypeList();
        notifyMailUpdateToGame(mails);
    }
}
