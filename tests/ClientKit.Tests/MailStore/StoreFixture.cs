using System.Text.Json.Nodes;
using ClientKit.Tests.Mail;
using Microsoft.Data.Sqlite;
using Plugins.ORVKStageMailSDK;
using Plugins.ORVKStageSDK.MailMessage;
using Services.Mail;

namespace ClientKit.Tests.MailStore;

/// <summary>Base of the store's tests. The service's pushes reach the store only through <see cref="PushToStore"/>.</summary>
public abstract class StoreFixture : MailFixture
{
    protected const string Updated = "notifyMailUpdate";
    protected const string Counted = "notifyGameMailTypeList";
    protected const string Paged = "notifyGameMailListBeforeTimeMarks";
    protected const string UpdatedList = "get-updated-mail-list";
    protected const string ContentList = "get-mail-content";

    protected StoreFixture()
    {
        Link.Configuration["isShowConsoleLog"] = 1;
    }

    internal static MailController Store => MailController.getInstance();

    internal static MailDBManager Database => Store.mDBManager!;

    protected Mailbox Mailbox => Service.Mailbox(Role);

    protected string RoleFolder => $"{Kit.Persistent}/{Role}s.mail.cache";

    protected string DatabaseFile => RoleFolder + "/MailSDKData.db";

    public static SqliteConnection Connect(string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        connection.Open();
        return connection;
    }

    /// <summary>Runs SQL on a connection of its own and returns the first column as texts.</summary>
    public static List<string> Sql(string file, string sql)
    {
        using SqliteConnection connection = Connect(file);
        using var command = new SqliteCommand(sql, connection);
        using SqliteDataReader reader = command.ExecuteReader();
        return [.. reader.Cast<System.Data.IDataRecord>().Select(row => row[0].ToString()!)];
    }

    /// <summary>Writes a database in the layout of an older version, with the one mail "old".</summary>
    public static void WriteOldDatabase(string file, int version)
    {
        string[] laterColumns =
        [
            ",topOrder TINYINT DEFAULT 0,statisticsData TEXT NOT NULL DEFAULT ''", ",ToRoleIdList TEXT NOT NULL DEFAULT '[]'",
            ",AllianceId TEXT NOT NULL DEFAULT ''", ",lifetime BIGINT NOT NULL DEFAULT 0",
        ];
        Sql(file, $"""
            create table Mail(_id INTEGER PRIMARY KEY AUTOINCREMENT,MailId TEXT,FromRoleId INTEGER,ToRoleId INTEGER,Title TEXT,Content TEXT,ContentId TEXT,
                UpdateTime INTEGER,Flags TEXT,Userdata TEXT,Rewards TEXT,RewardStatus INT4,CreateTime INTEGER,ReadStatus INT4,IsLock INT4,IsDel INT4,
                Version TEXT,MailType INT4,Sf TINYINT{string.Concat(laterColumns.Take(version))});
            create index MailIdIndex on Mail(MailId);
            create table MailContent(_id INTEGER PRIMARY KEY AUTOINCREMENT,MailId TEXT,Content TEXT);
            insert into Mail(MailId,Title,Content,ContentId,UpdateTime,CreateTime,IsDel) values('old','Old','{GzipUtils.gzip("old text")}','',1,1,0);
            """);
    }

    protected static string[] Ids(IEnumerable<ORVKMailData>? mails) => [.. mails!.Select(mail => mail.mailId)];

    protected static void PushToStore(string json) => new MessageHandler().OnRawMessage(json);

    protected static void PushIds(params string[] ids) => PushToStore($$"""{"type":"mail","event":"mail-update","param":{{MailJson.Write(ids)}}}""");

    protected List<string> Sql(string sql) => Sql(DatabaseFile, sql);

    protected void InitStore(long roleId = Role, bool needContent = false)
    {
        MailStoreHost.Wanted = true;
        Init(roleId, config: new ORVKMailGameConfig { needContent = needContent });
    }

    /// <summary>Starts both clients, waits for the first sync and the first statistics scan, and forgets their notifications.</summary>
    protected void StartStore(long roleId = Role, bool needContent = false)
    {
        InitStore(roleId, needContent);
        PumpUntil(() => Game.Methods.Contains(Counted) && Game.Methods.Count(name => name == "notifyFinishMailSDKInit") == 2 && IsIdle);
        Game.Calls.Clear();
    }

    /// <summary>Starts the store without a login: it has its database and its HTTP client, and sends nothing by itself.</summary>
    protected void OpenStore(bool needContent = false)
    {
        Link.AnswersInit = false;
        InitStore(needContent: needContent);
        Link.Call(FakeLink.Config, Link.Configuration.ToJsonString());
    }

    /// <summary>Logs in again and waits for the end of that sync.</summary>
    protected void Reconnect()
    {
        int before = TimesLogged("initOver()");
        Store.OnLoginSuccess();
        PumpUntil(() => TimesLogged("initOver()") > before);
    }

    /// <summary>Runs the action and returns the argument of the next observer call of that name.</summary>
    protected T Result<T>(string method, Action action)
    {
        Game.Calls.Clear();
        action();
        PumpUntil(method);
        return Game.Arguments<T>(method)[0];
    }

    protected ORVKMailData[] Update(Action action) => Result<ORVKMailUpdateResult>(Updated, action).mailList!;

    protected ORVKMailData? DetailOf(string id) => Result<ORVKMailData?>("notifyGameMailDetailInfo", () => Sdk.queryMailDetailInfo(id, 0));

    /// <summary>The next page of type 1, with its top-order mails.</summary>
    protected string[] PageIds(int count = 10)
    {
        var page = Result<ORVKMailListInfo>(Paged, () => Sdk.queryMailListBeforeTimeMarks([1], count, "", bGetTopOrderMail: true));
        return Ids(page.mailList!.GetValueOrDefault(1) ?? []);
    }

    /// <summary>Waits until all pushes so far are done, also one that has been forgotten while it was being fetched.</summary>
    protected void WaitForPushes()
    {
        PushToStore(NewMail("last"));
        PumpUntil(() => Store.mNewUpdateMailList.Count == 0);
    }

    /// <summary>Runs the action and waits until every operation has released its mark.</summary>
    protected void Finish(Action action)
    {
        action();
        PumpUntil(() => IsIdle);
    }

    protected int TimesLogged(string text) => Host.Entries.Count(entry => entry.Text.Contains(text));

    protected JsonNode LastBody(string command) => JsonNode.Parse(Requests(command)[^1].Body)!;

    protected string LastParam(string command) => LastBody(command)["param"]!.ToJsonString();

    private static bool IsIdle => Store.mExecuteFunctionSet.Count == 0;
}
