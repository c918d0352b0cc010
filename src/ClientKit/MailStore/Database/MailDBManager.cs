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

    private static readonly TimeSpan maxStatementTime = TimeSpan.FromSeconds(30);

    [ThreadStatic]
    private static bool isClearing;

    // The role is fixed here, so that work that outlives a change of role cannot reach the next role's files.
    private readonly long roleId = MailController.getInstance().roleId;
    private readonly PersistenceImpl persistence;
    private readonly MailContentFiles contentFiles;
    private readonly ConcurrentDictionary<string, bool> deletedIds = [];
    private readonly Lock poolLock = new();
    private volatile BoundedPool<SqliteCommand>? pool;
    // Also false while a damaged file is being replaced; isClosed is final.
    private volatile bool isInited;
    private volatile Task clearing = Task.CompletedTask;
    private bool isClosed, hasReplacedFile;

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
    public SqliteCommand? getSqliteCmd(bool needCheckInit)
    {
        FinishClearing();
        return needCheckInit && !CheckInited() ? null : pool?.Take();
    }

    /// <summary>A command that comes back after <see cref="CloseConnection"/> is closed.</summary>
    public void returnSqliteCmd(SqliteCommand cmd, bool needCheckInit)
    {
        if (needCheckInit)
            CheckInited();
        cmd.Parameters.Clear();
        pool?.Return(cmd);
    }

    /// <summary>
    /// Empties both tables. The content files stay. A large mailbox takes long, so this returns at once, and what is called next waits until they are empty.
    /// </summary>
    public void clearDB() => clearing = clearing.ContinueWith(_ =>
    {
        isClearing = true;
        if (isInited)
            StoreLog.Catch(TAG + "clearDB err:", () => TryClear());
        isClearing = false;
    }, TaskScheduler.Default);

    public void CloseConnection()
    {
        // Otherwise the next login would find the old mails, or lose new ones to a late deletion.
        FinishClearing();
        isInited = false;
        StoreLog.Catch(TAG + "CloseConnection err:", () =>
        {
            lock (poolLock)
                isClosed = true;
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
        try
        {
            OpenPool(path);
        }
        catch (SqliteException e) when (DamagedDatabase.IsReportedBy(e))
        {
            StoreLog.Error(TAG + e);
            ReplaceFile(pool!);
        }

        StoreLog.Info(TAG + "mConnectPool is Done");
        HandleCreateTable();
        ApplyPullAllRule();
        StoreLog.Catch(TAG, contentFiles.DeletePartialFiles);
        MailController.getInstance().MailDBReady();
    }

    private void OpenPool(string path)
    {
        var opened = new BoundedPool<SqliteCommand>(ConfigManager.sqliteConnectPoolCount, () => OpenCommand(path), CloseCommand);
        lock (poolLock)
        {
            pool = opened;
            if (isClosed)
            {
                opened.Close();
                return;
            }
        }

        opened.Fill();
        isInited = true;
    }

    /// <summary>Starts a new file in place of a damaged one. False if another thread does so or has done so.</summary>
    private bool ReplaceFile(BoundedPool<SqliteCommand> damaged)
    {
        lock (poolLock)
        {
            // Once per start: a disk that damages each new file would keep the store busy.
            if (isClosed || hasReplacedFile)
                return false;
            hasReplacedFile = true;
        }

        isInited = false;
        damaged.Close();
        // Some systems can't rename an open file.
        damaged.WaitUntilClosed(maxStatementTime);
        string path = DatabasePath(persistence);
        DamagedDatabase.MoveAside(path);
        OpenPool(path);
        return true;
    }

    /// <summary>The file only holds copies of what the mail service has, so a new one is filled by another sync.</summary>
    private void ReplaceDamagedFile(BoundedPool<SqliteCommand> damaged) => StoreLog.Catch(TAG + "ReplaceDamagedFile err:", () =>
    {
        if (!ReplaceFile(damaged))
            return;
        HandleCreateTable();
        MailController.getInstance().OnDatabaseReplaced(this);
    });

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

    private void FinishClearing()
    {
        if (!isClearing)
            clearing.Wait();
    }

    private bool TryClear() => Run("clearDB err:", Transaction.Write, command =>
    {
        command.Execute($"delete from {MAIL_TABLE}");
        command.Execute($"delete from {MAIL_CONTENT_TABLE}");
    });

    /// <summary>Runs the work on a pooled command. False when there was no command, or when the work failed and was rolled back.</summary>
    private bool Run(string label, Transaction kind, Action<SqliteCommand> work, bool needCheckInit = true)
    {
        FinishClearing();
        bool isDamaged = false;
        BoundedPool<SqliteCommand>? lender = pool;
        if (needCheckInit && !CheckInited() || lender?.Take() is not { } command)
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
            isDamaged = DamagedDatabase.IsReportedBy(e);
            return false;
        }
        finally
        {
            command.Transaction = null;
            command.Parameters.Clear();
            lender.Return(command);
            if (isDamaged)
                ReplaceDamagedFile(lender);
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
