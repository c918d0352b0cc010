/*
 * Keeps a varied stream of mail traffic running against the SDK: sends, queries, read marks and
 * locks. Exec puts one component on a new scene object and returns; OnFrame then waits for the
 * local store, loads the stored mails and starts a repeating coroutine per action. The coroutines
 * share mMailList and mMailTypes, a working copy of the database that UpdateMailList extends at
 * the front and DeleteMail reloads and thins out. Requests go to the SDK, while read and lock
 * states are read back from the database on later turns.
 */
using System.Collections;
using Engine.Application;
using Engine.Scene;
using Package.Runtime.DebugDemo;

namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// Exercises the mail SDK on timers once the local store has started, and writes what it did to the mail log.
/// It reads the database on the main thread, which is a visible hitch with thousands of mails.
/// </summary>
public sealed class AutoTest : StageBehaviour
{
    internal const string TAG = "AutoTest ";
    internal const float mBaseInterval = 2;

    private const float FirstDelay = 0.5f;
    /// <summary>
    /// In milliseconds and compared with &gt;=, so a request is overdue once more than 20 seconds
    /// have passed.
    /// </summary>
    private const long ReadMarkTimeout = 20001;

    internal static SceneObject? ViewGO;

    internal string? mAppId;
    internal long mRoleId;
    internal int mServerId;
    internal bool mLastInited;
    internal MailDBManager mMailDBManager = null!;
    /// <summary>
    /// The distinct types as of the last load or update that found mails. The trimming in
    /// DeleteMail leaves them alone, so the queries keep their types while the list is short or
    /// empty.
    /// </summary>
    internal int[] mMailTypes = [];
    /// <summary>
    /// Expected newest first: UpdateMailList takes the first entry's time as its starting point and
    /// inserts what it finds before it.
    /// </summary>
    internal List<ORVKMailData> mMailList = [];

    /// <summary>When the read mark of each mail was requested, in milliseconds since 1970 UTC.</summary>
    internal readonly OrderedDictionary<string, long> mMarkReadMailInfo = [];

    /// <summary>
    /// A static reference left over from an ended run could make the next Exec take the test for
    /// running.
    /// </summary>
    static AutoTest() => App.Ended += static () => ViewGO = null;

    private static ORVKStageMailSDK Sdk => ORVKStageMailSDK.Instance;

    /// <summary>Starts the self-test, unless it is running. Main thread only.</summary>
    public static void Exec(string? sAppId, long roleId, int serverId)
    {
        if (ViewGO != null)
            return;
        Write("AutoTest Begin" + new string('-', 69));
        ViewGO = new SceneObject(nameof(AutoTest));
        AutoTest test = ViewGO.Add<AutoTest>();
        // Filled in after Add, so a hook that runs inside Add can't rely on these values; the
        // timers start later, from OnFrame.
        test.mAppId = sAppId;
        test.mRoleId = roleId;
        test.mServerId = serverId;
    }

    /// <summary>Stops the self-test at once, if it is running. Main thread only.</summary>
    public static void Stop()
    {
        if (ViewGO == null)
            return;
        DestroyNow(ViewGO);
        ViewGO = null;
        Write("AutoTest Stop" + new string('-', 69));
    }

    protected override void OnFrame()
    {
        MailController store = MailController.getInstance();
        // The old state is kept before it is overwritten, so the timers start only on the frame
        // where the store turns from not started to started, not on each frame after it.
        bool wasInited = mLastInited;
        mLastInited = store.GetInited();
        if (wasInited || !mLastInited || store.mDBManager is not { } database)
            return;

        mMailDBManager = database;
        LoadMailList();
        // Each factor is drawn once, so a timer keeps its period: Random(1, 2) can only give 1, a
        // wait of 2 seconds, while Random(3, 5) gives 3 or 4, a wait of 6 or 8 seconds.
        Repeat(UpdateMailList, Random(1, 2));
        Repeat(SendMailToMe, Random(3, 5));
        Repeat(QueryUnRewardMail, Random(3, 4));
        Repeat(queryMailList, Random(1, 2));
        Repeat(QueryMailInfo, Random(1, 2));
        Repeat(QueryLockMail, Random(2, 4));
        Repeat(MarkMailRead, Random(3, 4));
        Repeat(MarkMailLock, Random(2, 4));
        Repeat(DeleteMail, Random(2, 5));
        Sdk.notifyQueue();
    }

    protected override void OnDestroyed()
    {
        StopAllRoutines();
        Log.Info("Cancelled");
    }

    /// <summary>From <paramref name="min"/> up to, not including, <paramref name="max"/>; 0 when the bounds are the wrong way round.</summary>
    private static int Random(int min, int max) => max < min ? 0 : App.Random.Next(min, max);

    private static void Write(string line) => ORVKMailSDKLog.Log(TAG + line, bDot: false);

    private static IEnumerator Timer(Action action, float period)
    {
        yield return Wait.Seconds(FirstDelay);
        Wait wait = Wait.Seconds(period);
        while (true)
        {
            try
            {
                action();
            }
            catch (Exception e)
            {
                // An exception that left the coroutine would end this timer for good.
                Log.Exception(e);
            }

            // Stands outside the try because C# forbids yield return in a try block with a catch
            // clause. A failed action thus waits a full period too.
            yield return wait;
        }
    }

    private void Repeat(Action action, int factor) => StartRoutine(Timer(action, mBaseInterval * factor));

    private void LoadMailList()
    {
        mMailList = mMailDBManager.getMailList() ?? [];
        UpdateMailTypes();
    }

    private void UpdateMailTypes()
    {
        if (mMailList.Count > 0)
            mMailTypes = [.. mMailList.Select(mail => mail.mailType).Distinct()];
    }

    private void UpdateMailList()
    {
        // An empty list, as after DeleteMail has cleared it, starts from time 0, so mails already
        // stored can be reported as new again.
        long afterTime = mMailList is [var newest, ..] ? newest.createTime : 0;
        if (mMailDBManager.getMailListAfterTime([], afterTime, null) is not [_, ..] newMails)
            return;
        Write("NewMail is:" + newMails.ToJson());
        mMailList.InsertRange(0, newMails);
        UpdateMailTypes();
    }

    // The SDK drops a send while another one is in flight, so only the first of these calls goes out.
    private void SendMailToMe()
    {
        string content = GzipUtils.unGzip(SampleBattleReport.Packed);
        // One of 0, 3000 and 6000, since the upper bound is left out.
        int mailType = 3000 * Random(0, 3);
        for (int calls = Random(1, 8); calls > 0; calls--)
        {
            Sdk.sendMailV1(
                fromRoleId: 604, [mRoleId], ["test flag"], "sendMail title", content, mailType, count: 1, "test data", lifetime: 86400, version: "1", "副标题");
        }
    }

    private void QueryUnRewardMail()
    {
        Sdk.queryUnRewardMailCount(mMailTypes, isUnReward: true, mark: "");
        Write("QueryUnRewardMail------------------------mMailTypes is:" + mMailTypes.ToJson());
    }

    private void queryMailList() => Sdk.queryMailListBeforeTimeMarks(mMailTypes, count: 20, mark: "", bGetTopOrderMail: true);

    private void QueryMailInfo()
    {
        if (mMailList.Count == 0)
            return;
        string mailId = mMailList[Random(0, mMailList.Count)].mailId;
        Sdk.queryMailDetailInfo(mailId, roleId: 0);
        if (mMailDBManager.getMailInfoById(mailId) is { } mail)
            Write("QueryMailInfo------theMailInfo is:" + mail.ToJson());
    }

    private void QueryLockMail()
    {
        // With no mails the bounds are 1 and 0, so Random gives 0 and the query still goes out,
        // with a count of 0.
        int count = Random(1, mMailList.Count);
        Sdk.queryLockedMailList(count);
        Write("QueryLockMail------------------------count is:" + count);
    }

    private void MarkMailRead()
    {
        long now = TimeHelper.ClientNow();
        // Comes before the loop so that an overdue mail, just forgotten, can be added and
        // requested again in the same turn.
        FollowUpReadMarks(now);

        var types = new List<int>();
        foreach (ORVKMailData mail in mMailList)
        {
            mail.readStatus = mMailDBManager.getMailReadStatus(mail.mailId);
            // TryAdd refuses a mail whose request is still pending, so types gathers only new
            // requests and stays empty when there are none.
            if (!mail.readStatus && mMarkReadMailInfo.TryAdd(mail.mailId, now))
                types.Add(mail.mailType);
        }

        if (types.Count == 0)
            return;
        // Takes in the older pending requests as well as the new ones. Scope 1 sends the types of
        // the new ones instead; scopes 0 and 2 send these ids.
        string[] mailIds = [.. mMarkReadMailInfo.Keys];
        int scope = Random(0, 3);
        if (scope == 1)
            Sdk.markAsRead(scope, [.. types.Distinct()], mailIds: null);
        else
            Sdk.markAsRead(scope, mailTypes: null, mailIds);
        Write("MarkMailRead------theMails is:" + mailIds.ToJson());
    }

    // A request that has had no effect in time is forgotten, so that it is made again.
    private void FollowUpReadMarks(long now)
    {
        if (mMarkReadMailInfo.Count == 0 || mMailDBManager.getAllUnreadMailIdList(isUnread: true) is not [_, ..] unread)
            return;
        // A requested id that the unread list lacks counts as read. Both results are copied into
        // arrays first, because the loop below removes from the dictionary they are drawn from.
        string[] read = [.. mMarkReadMailInfo.Keys.Except(unread)];
        string[] overdue = [.. mMarkReadMailInfo.Where(request => now - request.Value >= ReadMarkTimeout).Select(request => request.Key)];
        if (read.Length > 0)
            Write("MailReaded------theMails is:" + read.ToJson());
        foreach (string mailId in read.Concat(overdue))
            mMarkReadMailInfo.Remove(mailId);
    }

    private void MarkMailLock()
    {
        if (mMailList.Count == 0)
            return;
        bool willUnlock = Random(0, 2) == 0;
        var mailIds = new List<string>();
        foreach (ORVKMailData mail in mMailList.Take(Random(0, mMailList.Count)))
        {
            mail.isLock = mMailDBManager.getMailLockStatus(mail.mailId) == 1;
            // Picks only mails whose state would change: locked ones when unlocking, unlocked ones
            // when locking.
            if (mail.isLock == willUnlock)
                mailIds.Add(mail.mailId);
        }

        if (mailIds.Count == 0)
            return;
        if (willUnlock)
            Sdk.unlockMail([.. mailIds]);
        else
            Sdk.lockMail([.. mailIds]);
        Write($":MarkMailLock---WillUnLock:{willUnlock}---theMails:{mailIds.ToJson()}");
    }

    // Sends nothing: it only reshapes the self-test's own list.
    private void DeleteMail()
    {
        // Starts from the full stored list, so removals don't add up from turn to turn, and
        // refreshes mMailTypes, which case 1 needs to be non-empty.
        LoadMailList();
        if (mMailList.Count == 0)
            return;
        switch (Random(0, 3))
        {
            case 0:
                mMailList.Clear();
                break;
            case 1:
                int type = mMailTypes[Random(0, mMailTypes.Length)];
                mMailList.RemoveAll(mail => mail.mailType == type);
                break;
            default:
                // With 12 mails the bound is 4, so the first 1 to 3 go; with 2 mails it is 0,
                // Random gives 0 and nothing is removed.
                mMailList.RemoveRange(0, Random(1, mMailList.Count / 3));
                break;
        }
    }
}
