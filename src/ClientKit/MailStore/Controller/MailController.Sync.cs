namespace Plugins.ORVKStageMailSDK;

internal sealed partial class MailController
{
    private const int MaxMailsAfterReconnect = 100;

    private readonly Lock countLock = new();

    /// <summary>Notifies the game of the start and queues a sync. With 0 it compares the whole mailbox and deletes mails that are gone.</summary>
    public void InitMail(long timeBeforeNow)
    {
        StoreRun current = run;
        if (!CheckMailSDKEnable(bCheckInit: false) || current.IsOver)
            return;
        Observer.notifyStartMailSDKInit();
        StoreLog.Event($"----------------------------------------------InitMail start at {TimeHelper.ClientNowSeconds()}");
        mMailThread.QueueUserWorkItem(FirstStep(current, nameof(InitMail), InitMailCallBack, _ => new MailboxSync(this, current, timeBeforeNow).Run()));
    }

    /// <summary>Drops the pending pushed mails; the sync fetches them anyway.</summary>
    public void terminationInitMail() => mNewUpdateMailList.Clear();

    /// <param name="o">True when the sync was complete. Start-up ends either way, as the stored mailbox is usable.</param>
    public void InitMailCallBack(object? o) => StoreLog.Catch(TAG + ":InitMailCallBack-err:", () =>
    {
        if (isDestroy)
            return;
        StoreLog.Info("initOver()");
        InitOver();
        if (o is true)
            CheckStatisticsTimeout();
    });

    public void InitOver()
    {
        if (!isDestroy)
            StoreLog.Catch(TAG + ":InitOver-err:", isInited ? DeliverMailsMissedOffline : FinishStartUp);
    }

    /// <summary>Counts the unread mails on a worker and hands the counts to the game.</summary>
    public void notifyGameMailTypeList()
    {
        StoreRun current = run;
        mMailThread.QueueUserWorkItem(_ => StoreLog.Catch(TAG + ":notifyGameMailTypeList-err:", () => CountUnreadMails(current)));
    }

    public void notifyGameMailTypeListCallBack(object? o) => StoreLog.Catch(TAG + ":notifyGameMailTypeListCallBack-err:", () =>
    {
        if (!isDestroy && o is ORVKMailUnreadInfo counts)
            Observer.notifyGameMailTypeList(counts);
    });

    /// <summary>The distinct mail types in the database, read on the calling thread; null without a database.</summary>
    public List<int>? getMailTypeList(bool bSelfMail) => mDBManager?.getMailTypeList(bSelfMail);

    /// <summary>Empties the database and syncs again. Other operations go on meanwhile.</summary>
    public void clearDBAndUpdate() => StoreLog.Catch(TAG + ":clearDBAndUpdate err::", () =>
    {
        if (!isInited)
        {
            StoreLog.Error(TAG + ":clearDBAndUpdate error for mailSDK initing");
        }
        else if (CheckMailSDKEnable(bCheckInit: true))
        {
            terminationInitMail();
            run.Database.clearDB();
            InitMail(0);
        }
    });

    /// <summary>Keeps a sync's batch size within its bounds, after growing it by half if asked to.</summary>
    public static void CorrectHttpGetUpdatedMailCount(ref int count, bool grow) =>
        count = Math.Clamp(grow ? (int)(count * 1.5f) : count, ConfigManager.mHttpGetUpdatedMailMinCount, ConfigManager.mHttpGetUpdatedMailMaxCount);

    private void FinishStartUp()
    {
        _sendGameMaxCreatTime = Math.Max(run.Database.GetMaxCreateTime(), 0);
        isInited = true;
        LoadNewUpdateMail();
        notifyGameMailTypeList();
        foreach (WaitCallback task in mWaitCallBackList.Values)
            mMailThread.QueueUserWorkItem(task);
        ORVKMailSDKLog.LogDotStart();
        Observer.notifyFinishMailSDKInit();
        StoreLog.Event($"----------------------------------------------InitMail Finished at {TimeHelper.ClientNowSeconds()}");
    }

    private void DeliverMailsMissedOffline()
    {
        StoreLog.Info("on reconnected!");
        if (mDBManager?.getMailListAfterTime(_sendGameMaxCreatTime, MaxMailsAfterReconnect) is not { } mails)
        {
            StoreLog.Info("no off lint mails.");
            return;
        }

        StoreLog.Info("on reconnect load new mail id :" + string.Concat(mails.Select(mail => $"mailID:{mail.mailId}-----")));
        onMailUpdate(mails);
    }

    /// <summary>Mails that are being marked read are not counted.</summary>
    private void CountUnreadMails(StoreRun current)
    {
        MailSelection? reading = mReadMailOp;
        if (current.IsOver || reading?.Scope == MailSelection.ScopeAll)
            return;
        StoreLog.Info($"notifyGameMailTypeList the ThreadId is {Environment.CurrentManagedThreadId}");
        // One at a time, so that the game never gets an older count after a newer one.
        lock (countLock)
        {
            var counts = new ORVKMailUnreadInfo();
            current.Database.getUnreadMails(counts, reading?.Ids, reading?.Types);
            current.Post(notifyGameMailTypeListCallBack, counts);
        }
    }
}
