using System.Diagnostics;
using static Plugins.ORVKStageMailSDK.ORVKSDKConstant;

namespace Plugins.ORVKStageMailSDK;

/// <summary>Brings the database in line with the service's mailbox. Blocks its worker; one object serves one sync.</summary>
internal sealed class MailboxSync(MailController controller, StoreRun run, long timeBeforeNow)
{
    private const string Prefix = MailController.TAG + ":InitMail";
    private const string BatchPrefix = "------------------------------------theCount is";

    private readonly Stopwatch watch = new();
    private Dictionary<string, long> storedTimes = [];

    /// <summary>False when the sync failed or the run ended before it was complete.</summary>
    public bool Run()
    {
        if (run.IsOver)
            return false;
        // Before asking the service: a mail that is pushed and stored in between is missing in its reply and would be deleted.
        storedTimes = run.Database.getAllMailIdAndUpdateTime(out long maxCreateTime);
        if (FetchServerTimes() is not { } serverTimes)
            return false;
        if (timeBeforeNow == 0)
            run.Database.deleteMails([.. storedTimes.Keys.Where(mailId => !serverTimes.ContainsKey(mailId))]);
        return !run.IsOver && StoreRecentMails(maxCreateTime, serverTimes) && StoreRemainingMails(serverTimes);
    }

    private static Dictionary<string, object?> Span(long milliseconds) => new() { ["timeBeforeNow"] = milliseconds };

    private Dictionary<string, MailSimpleInfo>? FetchServerTimes()
    {
        watch.Restart();
        MailResultCmdInit? reply = run.Http.initMailTime(controller.Request(CMD_GET_MAIL_TIME, Span(timeBeforeNow)), HttpClient.UntilAnswered);
        StoreLog.Info($"init mail sdk , initMailTime use time : {watch.ElapsedMilliseconds} ms");
        if (run.IsOver)
            return null;
        if (!MailController.Succeeded(reply))
        {
            StoreLog.Error($"{Prefix} {CMD_GET_MAIL_TIME} is failed--result={MailJson.Write(reply)}");
            return null;
        }

        // A missing map is not an empty mailbox: it must delete nothing.
        Dictionary<string, MailSimpleInfo>? times = reply.data?.mailIdTimeMap;
        if (times == null)
            StoreLog.Error(reply.data == null ? "theInitMailTimeRes.data is null!" : "theInitMailTimeRes.data.mailIdTimeMap is null!");
        else if (times.Count == 0)
            StoreLog.Event($"{Prefix} {CMD_GET_MAIL_TIME}-timeBeforeNow:{timeBeforeNow}--mailList is empty");
        return times;
    }

    /// <summary>Fetches the mails that are newer than the newest stored one, and takes them out of <paramref name="serverTimes"/>.</summary>
    private bool StoreRecentMails(long maxCreateTime, Dictionary<string, MailSimpleInfo> serverTimes)
    {
        long span = maxCreateTime == 0 ? 0 : TimeHelper.ClientNowUTC() - maxCreateTime;
        StoreLog.Info("InitMail--CMD_GET_MAIL_Init,theMainInitTBN is " + span);
        watch.Restart();
        MailResultInitLsit? reply = run.Http.initMailList(controller.Request(CMD_GET_MAIL_Init, Span(span)), HttpClient.UntilAnswered);
        StoreLog.Info($"init mail sdk , initMailList time : {watch.ElapsedMilliseconds} ms");
        if (run.IsOver)
            return false;
        if (!MailController.Succeeded(reply))
        {
            StoreLog.Error($"{Prefix} {CMD_GET_MAIL_Init} Fail, timeBeforeNow:{timeBeforeNow}--theInitMailRes:{MailJson.Write(reply)}");
            return false;
        }

        if (reply.data == null)
        {
            StoreLog.Info($"{Prefix} {CMD_GET_MAIL_Init}-timeBeforeNow:{span}--mailList is empty");
            return true;
        }

        var kept = new List<ORVKMailData>();
        foreach ((string mailId, ORVKMailData mail) in reply.data.Where(pair => pair.Value != null))
        {
            serverTimes.Remove(mailId);
            mail.mailId = mailId;
            if (!ConfigManager.IsCheckInitUpdatetime() || IsMissingOrOlder(mailId, mail.updateTime))
                kept.Add(mail);
        }

        StoreLog.Info("tempMailList:" + kept.Count);
        run.Database.insertMails(kept);
        return !run.IsOver;
    }

    private bool StoreRemainingMails(Dictionary<string, MailSimpleInfo> serverTimes)
    {
        StoreLog.Event($"{Prefix} {CMD_GET_UPDATED_MAIL_LIST} start at {TimeHelper.ClientNowSeconds()}");
        int batchSize = ConfigManager.getConfig().pullCountPerTimes;
        bool isLarge = serverTimes.Count >= ConfigManager.mHttpGetUpdatedMailMinCount;
        if (isLarge)
            MailController.CorrectHttpGetUpdatedMailCount(ref batchSize, grow: false);
        StoreLog.Error($"bCorrect is {isLarge}");

        List<string> wanted = [.. serverTimes.Where(pair => IsWanted(pair.Key, pair.Value)).Select(pair => pair.Key)];
        for (int next = 0; next < wanted.Count && !run.IsOver;)
        {
            int count = Math.Clamp(batchSize, 1, wanted.Count - next);
            StoreBatch(wanted.GetRange(next, count));
            next += count;
            if (isLarge)
                MailController.CorrectHttpGetUpdatedMailCount(ref batchSize, grow: true);
        }

        if (run.IsOver)
            return false;
        StoreLog.Event($"{Prefix} {CMD_GET_UPDATED_MAIL_LIST} complete at {TimeHelper.ClientNowSeconds()}");
        StoreLog.Info($"init mail sdk , mDBManager.insertMails time : {watch.ElapsedMilliseconds} ms");
        return true;
    }

    /// <summary>The mails of a batch that fails stay missing until the next sync.</summary>
    private void StoreBatch(List<string> mailIds)
    {
        StoreLog.Info($"{BatchPrefix} {mailIds.Count}: {CMD_GET_UPDATED_MAIL_LIST} start at {TimeHelper.ClientNowSeconds()}");
        watch.Restart();
        MailResultNewList? reply = run.Http.getNewMailList(controller.Request(CMD_GET_UPDATED_MAIL_LIST, new GetUpdateMailListParam(mailIds)), 0);
        StoreLog.Info($"init mail sdk , getNewMailList time : {watch.ElapsedMilliseconds} ms");
        StoreLog.Info($"{BatchPrefix} {mailIds.Count}: {CMD_GET_UPDATED_MAIL_LIST} finished at {TimeHelper.ClientNowSeconds()}");
        if (run.IsOver)
            return;
        watch.Restart();
        if (MailController.Succeeded(reply))
            run.Database.insertMails(MailController.ReceivedMails(reply));
        else
            StoreLog.Error($"{Prefix} {CMD_GET_UPDATED_MAIL_LIST} is faild--result={MailJson.Write(reply)}, MailIdList is {MailJson.Write(mailIds)}");
    }

    private bool IsWanted(string mailId, MailSimpleInfo? times)
    {
        if (times == null)
            StoreLog.Error("item.Value = null");
        return times == null || IsMissingOrOlder(mailId, times.updateTime);
    }

    private bool IsMissingOrOlder(string mailId, long updateTime) => !storedTimes.TryGetValue(mailId, out long stored) || stored < updateTime;
}
