/*
 * Measures the local mail store against baselines that do the same job with bare SQLite, HTTP and
 * threads: syncing, reading a page, the main thread's share, and downloading contents. The base
 * class opens the store against the local services and can fill it with 50,000 mails; each derived
 * class builds its data in Prepare. All of them work on the one controller from
 * MailController.getInstance(), so its state carries over between calls until OpenStore restarts
 * it. The database file outlives such a restart, and only EmptyDatabase deletes it.
 */
using System.Net;
using System.Text.Json;
using BenchmarkDotNet.Attributes;
using Engine.Application;
using Microsoft.Data.Sqlite;
using Plugins.ORVKStageMailSDK;
using HttpClient = System.Net.Http.HttpClient;

namespace Bench;

/// <summary>Base class for benchmarks of the local mail store, with the live client also running.</summary>
public abstract class MailStoreBench : MailClientBench
{
    /// <summary>
    /// The role that the store logs in with, whose mailbox is filled and whose rows are queried.
    /// These must agree, or the queries find nothing.
    /// </summary>
    protected const long Role = 42;

    private protected static MailController Store => MailController.getInstance();

    /// <summary>
    /// Shared by all baselines so that connections are reused from call to call. It unpacks gzip
    /// answers by itself.
    /// </summary>
    protected static HttpClient BareHttp { get; } = new(new SocketsHttpHandler { AutomaticDecompression = DecompressionMethods.GZip });

    /// <summary>Text that compresses about as well as prose.</summary>
    protected static string Prose(int length, int seed) => new(new Random(seed).GetItems<char>("eeettaaooinnsshrdlu    ", length));

    /// <summary>
    /// Without pooling, disposing the connection really closes the file, which a pooled one would
    /// keep open.
    /// </summary>
    protected static SqliteConnection Connect(string file)
    {
        var connection = new SqliteConnection($"Data Source={file};Pooling=false");
        connection.Open();
        // The busy timeout makes a statement wait up to 30 seconds for a lock held by the store's
        // own connection instead of failing at once.
        Execute(connection, "pragma synchronous=NORMAL; pragma cache_spill=5000; pragma busy_timeout=30000");
        return connection;
    }

    protected static void Execute(SqliteConnection connection, string sql)
    {
        using SqliteCommand command = connection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }

    /// <summary>Restarts the store and opens its database, without syncing.</summary>
    protected void OpenStore()
    {
        // Tears down the previous run first. The server address and the key have to be parsed
        // before InitConfigCallBack carries on with the start.
        Store.HandleDestory();
        Store.InitController("quon", "device", Role, 1, 0, "", 0, 0, 0, "en", "", 0);
        ConfigManager.ParseMailConfig($$"""{"serverApiSecret":"{{Services.Keys.ApiSecret}}","serverApiUrl":"{{Services.Address}}"}""");
        Store.InitConfigCallBack();
    }

    protected void StoreFiftyThousandMails()
    {
        OpenStore();
        // The types run from 1 to 10 with 5,000 mails each, and a higher index means a newer mail:
        // the newest of type 1 is m49990, created at 49,991. Seeding the text with the index gives
        // the same contents on every run.
        Store.mDBManager!.insertMails([.. Enumerable.Range(0, 50_000).Select(i => new ORVKMailData
        {
            mailId = $"m{i}",
            mailType = 1 + i % 10,
            toRoleId = Role,
            createTime = i + 1,
            contentId = $"c{i}",
            content = Prose(2048, i),
        })]);
    }
}

/// <summary>A sync of 10,000 mails of 2 KB, against a plain loop that fetches, parses, compresses and inserts them with one prepared statement.</summary>
public class MailSyncBench : MailStoreBench
{
    private const int Mails = 10_000;

    [IterationSetup(Targets = [nameof(BareLoop), nameof(FirstSync)])]
    public void EmptyDatabase()
    {
        // The store has to let go of the database before the file is deleted. Opening it again
        // creates the tables, which BareLoop needs as well, because it inserts into Mail through a
        // connection of its own.
        Store.HandleDestory();
        File.Delete(MailDBManager.getDBFilePath());
        OpenStore();
    }

    [IterationSetup(Target = nameof(SecondSync))]
    public void FullDatabase()
    {
        // Syncs once outside the measurement and restarts the store, so that SecondSync logs in
        // with every mail already in the database.
        OpenStore();
        FirstSync();
        OpenStore();
    }

    [Benchmark(Baseline = true)]
    public void BareLoop()
    {
        using SqliteConnection connection = Connect(MailDBManager.getDBFilePath());
        using SqliteCommand insert = connection.CreateCommand();
        insert.CommandText = $"insert into Mail({MailDBDefinition.MAIL_INSERT_STR_EXCLUDE_CONTENT},Content) "
            + $"values({MailDBDefinition.MAIL_INSERT_PARM_STR_EXCLUDE_CONTENT},@Content)";
        // The first request returns the ids as the keys of a map. In chunks of 1,600, 10,000 ids
        // take seven rounds, six full ones and one of 400, each with one request and one
        // transaction.
        foreach (string[] ids in Post<MailResultCmdInit>("get-mail-time", new Dictionary<string, int>()).data!.mailIdTimeMap!.Keys.Chunk(1600))
        {
            List<ORVKMailData> mails = Post<MailResultNewList>("get-updated-mail-list", new GetUpdateMailListParam(ids)).data!.mailList!;
            using SqliteTransaction transaction = insert.Transaction = connection.BeginTransaction();
            foreach (ORVKMailData mail in mails)
            {
                mail.SetParam(insert.Parameters, isExculdeContent: false);
                insert.ExecuteNonQuery();
            }

            transaction.Commit();
        }
    }

    [Benchmark]
    public void FirstSync()
    {
        // The login starts the sync, and stepping the host drives it until the store reports that
        // it is ready or two minutes have passed. Looking up m0 catches a sync that ends without
        // having stored the mails.
        Store.OnLoginSuccess();
        if (!Host.StepUntil(Store.GetInited, realSeconds: 120) || Store.mDBManager!.getMailInfoById("m0") == null)
            throw new InvalidOperationException("The sync failed.");
    }

    /// <summary>
    /// Runs the same code as FirstSync; only the database left by the iteration setup differs.
    /// </summary>
    [Benchmark]
    public void SecondSync() => FirstSync();

    protected override void Prepare() => Services.Mail.Mailbox(Role).Fill(Mails, (mail, i) => mail with { Content = Prose(2048, i) });

    /// <summary>
    /// Lets the store build the request body, so that the baseline sends what the client would
    /// send, and reads the answer synchronously.
    /// </summary>
    private T Post<T>(string command, object param)
    {
        using var request = new HttpRequestMessage(HttpMethod.Post, $"{Services.Address}/mail-service-client/{command}");
        request.Content = new StringContent(MailJson.Write(Store.Request(command, param)));
        using HttpResponseMessage response = BareHttp.Send(request);
        return JsonSerializer.Deserialize<T>(response.Content.ReadAsStream(), Json.Options(JsonStyle.Members))!;
    }
}

/// <summary>A page of 3 types with 20 mails each out of 50,000, against the same statements run directly; also while a sync writes.</summary>
public class MailStorePageBench : MailStoreBench
{
    private static readonly int[] types = [1, 2, 3];

    private SqliteConnection connection = null!;

    /// <summary>
    /// Together with SyncWrites this gives four cases, each with a baseline of its own.
    /// </summary>
    [Params(false, true)]
    public bool NeedContent { get; set; }

    [Params(false, true)]
    public bool SyncWrites { get; set; }

    [Benchmark(Baseline = true)]
    public List<ORVKMailData> BareStatements()
    {
        var mails = new List<ORVKMailData>();
        using SqliteCommand command = connection.CreateCommand();
        string select = NeedContent
            ? "select Mail.*,MailContent.Content as bigContent from Mail left join MailContent on Mail.MailId = MailContent.MailId"
            : "select * from Mail";
        // One statement per type, because the limit of 20 counts per type. The result is 3 * 20 =
        // 60 mails.
        foreach (int type in types)
        {
            // The inner query picks the 20 newest ids and the outer one loads the full rows, so
            // contents are joined for those 20 only. The order is repeated outside because "in"
            // does not keep it.
            command.CommandText = $"{select} where Mail._id in (select _id from Mail where CreateTime < {long.MaxValue} and ToRoleId = {Role} "
                + $"and MailType = {type} and topOrder = 0 order by CreateTime desc limit 20) order by CreateTime desc";
            using SqliteDataReader row = command.ExecuteReader();
            while (row.Read())
            {
                mails.Add(ORVKMailData.fromReader(row)!);
                if (NeedContent)
                    mails[^1].content = GzipUtils.unGzip((string)row["bigContent"]);
            }
        }

        return mails;
    }

    [Benchmark]
    public int Page() => Store.mDBManager!.getMailListBeforeTimeMarks(types, [], 20, null).Count;

    protected override void Prepare()
    {
        StoreFiftyThousandMails();
        // Set after the store was opened, since opening it parses a configuration that does not
        // mention needContent.
        ConfigManager.mGameConfig.needContent = NeedContent;
        connection = Connect(MailDBManager.getDBFilePath());
        App.Ended += connection.Dispose;
        if (SyncWrites)
            StartEndlessSync();
    }

    /// <summary>Fetches and stores a full batch of another type over and over, each time as a newer version, until the store is destroyed.</summary>
    private void StartEndlessSync()
    {
        IEnumerable<string> ids = Services.Mail.Mailbox(Role)
            .Fill(ConfigManager.mHttpGetUpdatedMailMaxCount, (mail, i) => mail with { MailId = $"synced{i}", MailType = 99, Content = Prose(2048, i) })
            .Select(mail => mail.MailId);
        Dictionary<string, object?> request = Store.Request("get-updated-mail-list", new GetUpdateMailListParam(ids));
        // Captured here so that the thread stays with this controller.
        MailController store = Store;
        new Thread(() =>
        {
            // Ends as soon as the client, the answer or its list is null. The written mails have
            // type 99, so they compete for the database but never show up in the measured pages.
            // As a background thread, the loop does not keep the process alive.
            for (long version = 1; store.mHttpClient?.getNewMailList(request, 0)?.data?.mailList is { } batch; version++)
            {
                batch.ForEach(mail => mail.updateTime = version);
                store.mDBManager?.insertMails(batch);
            }
        })
        { IsBackground = true }.Start();
    }
}

/// <summary>What the store costs the main thread with 50,000 stored mails: at the end of start-up, and in every later frame.</summary>
public class MailStoreFrameBench : MailStoreBench
{
    /// <summary>
    /// Gives every measured InitOver a freshly opened store; the 50,000 mails are still in the
    /// database file.
    /// </summary>
    [IterationSetup(Target = nameof(EndOfStartUp))]
    public void Restart() => OpenStore();

    [Benchmark]
    public void EndOfStartUp() => Store.InitOver();

    [Benchmark]
    public void UpdateLogic() => Store.UpdateLogic();

    /// <summary>
    /// ClearAndUpdate empties the store, so each iteration has to store the mails again.
    /// </summary>
    [IterationSetup(Target = nameof(ClearAndUpdate))]
    public void Refill() => Prepare();

    /// <summary>The call that empties the store and begins a new sync.</summary>
    [Benchmark]
    public void ClearAndUpdate() => Store.clearDBAndUpdate();

    protected override void Prepare()
    {
        StoreFiftyThousandMails();
        Store.InitMailCallBack(true);
        // Runs the queued functions to the end, so that UpdateLogic is measured as an ordinary
        // later frame and not as the rest of the start-up.
        PumpUntil(() => Store.mExecuteFunctionSet.Count == 0);
    }
}

/// <summary>200 contents of 20 KB that take 20 ms each, against 20 threads that download ten each.</summary>
public class MailContentBench : MailStoreBench
{
    private readonly List<string> contentIds = [.. Enumerable.Range(0, 200).Select(i => $"c{i}")];

    [Benchmark(Baseline = true)]
    public void BareLoops()
    {
        // Each of the 20 threads fetches its ten contents in turn, so the latency alone costs at
        // least 10 * 20 = 200 ms, against 4 seconds for a single thread.
        List<Thread> threads = [.. contentIds.Chunk(10).Select(ids => new Thread(() => Array.ForEach(ids, Download)))];
        threads.ForEach(thread => thread.Start());
        threads.ForEach(thread => thread.Join());
    }

    [Benchmark]
    public void Fetch()
    {
        if (Store.mHttpClient!.getMailsContentSync(contentIds)!.data!.Count != contentIds.Count)
            throw new InvalidOperationException("Contents are missing.");
    }

    protected override void Prepare()
    {
        Services.Mail.Mailbox(Role).Fill(contentIds.Count, (mail, i) => mail with { ContentId = contentIds[i], Content = Prose(20_480, i) });
        // The mails arrive without their text, which leaves the contents to be fetched one by one
        // by id.
        Services.Mail.OmitContent = _ => true;
        Services.MailContents.Traffic.Latency = TimeSpan.FromMilliseconds(20);
        OpenStore();
    }

    private void Download(string contentId)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, $"{Services.Address}/{contentId}_mail_quon");
        using HttpResponseMessage response = BareHttp.Send(request);
        // A failed status throws instead of passing as a quick download. The body is read to the
        // end so that the whole transfer counts.
        using var reader = new StreamReader(response.EnsureSuccessStatusCode().Content.ReadAsStream());
        reader.ReadToEnd();
    }
}
