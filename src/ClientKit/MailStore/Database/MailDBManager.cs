using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using ClientKit;
using Microsoft.Data.Sqlite;
using Plugins.OrvkUtilSDK;
using static Plugins.ORVKStageMailSDK.MailDBDefinition;

namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// The mail database of the role that is signed in when it is created. Usable from any thread.
/// No operation throws: a failure is logged and answered with an empty result, or with what was read before it.
/// </summary>
internal sealed partial class MailDBManager : IDisposable
{
    public const string DATABASE_NAME = "MailSDKData.db";
    public const string TAG = "MailDBManager ";
    /// <summary>The most mail ids in the IN list of one statement.</summary>
    public const int rangeSize = 20;

    // The role is fixed here, so that work that outlives a change of role cannot reach the next role's files.
    private readonly long roleId = MailController.getInstance().roleId;
    private readonly PersistenceImpl persistence;
    private readonly MailContentFiles contentFiles;
    private readonly ConcurrentDictionary<string, bool> deletedIds = [];
    private volatile BoundedPool<SqliteCommand>? pool;
    private volatile bool isInited;

    public MailDBManager()
    {
        persistence = PersistenceOf(roleId);
        contentFiles = new MailContentFiles(persistence.getUserCacheDir());
        var watch = Stopwatch.StartNew();
        StoreLog.Catch(TAG, initDB);
        StoreLog.Info($"initDB Elapsed Time :: {watch.ElapsedMilliseconds}");
    }

    private enum Transaction
    {
        None,
        /// <summary>Deferred: all statements see one state, and other readers go on.</summary>
        Read,
        /// <summary>Immediate: two deferred writers that had both read would block each other until the timeout.</summary>
        Write,
    }

    private static PersistenceImpl CurrentPersistence => PersistenceOf(MailController.getInstance().roleId);

    private static MailContentFiles CurrentContentFiles => new(CurrentPersistence.getUserCacheDir());

    public static string getDBFilePath() => DatabasePath(CurrentPersistence);

    /// <summary>Throws when the file cannot be written.</summary>
    public static void SaveMailContentFile(string mailId, string mailContent) => CurrentContentFiles.Save(mailId, mailContent);

    /// <summary>"" when the mail has no content file.</summary>
    public static string GetMailContentFromFile(string mailId) => CurrentContentFiles.Read(mailId);

    /// <summary>False when the mail has no content file.</summary>
    public static bool DeleteMailContentFromFile(string mailId) => CurrentContentFiles.Delete(mailId);

    /// <summary>The caller disposes the reader.</summary>
    public static SqliteDataReader ExecuteQuery(SqliteCommand cmd, string queryString) => SqliteHelper.ExecuteQuery(cmd, queryString);

    public static void ExecuteNoQuery(SqliteCommand cmd, string queryString) => SqliteHelper.ExecuteNoQuery(cmd, queryString);

    /// <summary>Whether the player has deleted the mail since the store was started. A late reply must not bring it back.</summary>
    public bool IsDeleted(string mailId) => deletedIds.ContainsKey(mailId);

    public bool CheckInited()
    {
        if (isInited)
            return true;
        StoreLog.Error(TAG + "database is not initialized");
        return false;
    }

    /// <summary>Waits for a free command, to be handed back with <see cref="returnSqliteCmd"/>. Null when the database is not open.</summary>
    public SqliteCommand? getSqliteCmd(bool needCheckInit) => needCheckInit && !CheckInited() ? null : pool?.Take();

    /// <summary>A command that comes back after <see cref="CloseConnection"/> is closed.</summary>
    public void returnSqliteCmd(SqliteCommand cmd, bool needCheckInit)
    {
        if (needCheckInit)
            CheckInited();
        cmd.Parameters.Clear();
        pool?.Return(cmd);
    }

    /// <summary>Empties both tables. The content files stay.</summary>
    public void clearDB() => TryClear();

    public void CloseConnection()
    {
        isInited = false;
        StoreLog.Catch(TAG + "CloseConnection err:", () =>
        {
            pool?.Close();
            StoreLog.Info(TAG + "CloseConnection  mConnectPool clear is Done");
        });
    }

    public void Dispose() => CloseConnection();

    private static PersistenceImpl PersistenceOf(long role) => ConfigManager.getPersistence(role.ToString(CultureInfo.InvariantCulture));

    private static string DatabasePath(PersistenceImpl persistence) => persistence.getUserCacheDir() + "/" + DATABASE_NAME;

    private void initDB()
    {
        string path = DatabasePath(persistence);
        StoreLog.Event($"{TAG}DBFilePath data source = {path}");
        // It only holds copies of what the mail service has, so the next sync fills a new one.
        if (DamagedDatabase.MoveAside(path))
            StoreLog.Error(TAG + "The database was damaged and is replaced.");
        pool = new BoundedPool<SqliteCommand>(ConfigManager.sqliteConnectPoolCount, () => OpenCommand(path), CloseCommand);
        pool.Fill();
        StoreLog.Info(TAG + "mConnectPool is Done");
        isInited = true;
        HandleCreateTable();
        ApplyPullAllRule();
        StoreLog.Catch(TAG, contentFiles.DeletePartialFiles);
        MailController.getInstance().MailDBReady();
    }

    private static SqliteCommand OpenCommand(string path)
    {
        // With the library's own pooling the file would stay open after CloseConnection.
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        try
        {
            connection.Open();
            SqliteCommand command = connection.CreateCommand();
            // Without it the library sleeps 150 ms whenever the file is locked.
            command.Execute("pragma busy_timeout=30000");
            command.Execute("pragma synchronous=NORMAL");
            // A sync batch outgrows the default cache, and spilling locks readers out until the commit. 5000 pages are 20 MB.
            command.Execute("pragma cache_spill=5000");
            return command;
        }
        catch
        {
            connection.Dispose();
            throw;
        }
    }

    private static void CloseCommand(SqliteCommand command)
    {
        using SqliteConnection? connection = command.Connection;
        command.Dispose();
    }

    private void ApplyPullAllRule()
    {
        MailConfig config = ConfigManager.getConfig();
        StoreLog.Info($"pullAllSwitch is {config.pullAllSwitch}");
        if (persistence.getPullAllVersion() >= config.pullAllFromServerVersion && config.pullAllSwitch != 1)
            return;
        StoreLog.Info("clearDB!!");
        if (TryClear())
            persistence.putPullAllVersion(config.pullAllFromServerVersion);
    }

    private bool TryClear() => Run("clearDB err:", Transaction.Write, command =>
    {
        command.Execute($"delete from {MAIL_TABLE}");
        command.Execute($"delete from {MAIL_CONTENT_TABLE}");
    });

    /// <summary>Runs the work on a pooled command. False when there was no command, or when the work failed and was rolled back.</summary>
    private bool Run(string label, Transaction kind, Action<SqliteCommand> work, bool needCheckInit = true)
    {
        if (getSqliteCmd(needCheckInit) is not { } command)
            return false;
        try
        {
            using SqliteTransaction? transaction = kind == Transaction.None ? null : command.Connection!.BeginTransaction(deferred: kind == Transaction.Read);
            command.Transaction = transaction;
            work(command);
            transaction?.Commit();
            return true;
        }
        catch (Exception e)
        {
            StoreLog.Error(TAG + label + e);
            return false;
        }
        finally
        {
            command.Transaction = null;
            returnSqliteCmd(command, needCheckInit);
        }
    }

    private T ReadValue<T>(string label, T fallback, Func<SqliteCommand, T> read)
    {
        T value = fallback;
        Run(label, Transaction.None, command => value = read(command));
        return value;
    }

    /// <summary>After a failure the list holds what was read before it.</summary>
    private List<T> ReadList<T>(string label, Func<SqliteCommand, IEnumerable<T>> read, Transaction kind = Transaction.None)
    {
        var items = new List<T>();
        Run(label, kind, command => items.AddRange(read(command)));
        return items;
    }
}
