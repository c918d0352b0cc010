using ClientKit;
using Engine.Application;
using Microsoft.Data.Sqlite;
using ORVKStageChatSDK.DB;
using Plugins.OrvkUtilSDK;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>
/// Stores user records in one SQLite database per app, server type and user. Synchronous methods run on the caller's thread; asynchronous ones
/// run on the thread pool and complete on the main thread. Writes land in the order of their calls. Database errors are logged, not thrown,
/// and give null, 0 or an incomplete list.
/// </summary>
public sealed class CommonDataDBManager : BaseManager<CommonDataDBManager>
{
    private readonly ReaderWriterLockSlim gate = new(LockRecursionPolicy.NoRecursion);
    private readonly Dictionary<string, bool> tableExist = [];
    private readonly Lock queueing = new();
    // Each operation starts when the one before has ended, so that writes land in the order of their calls.
    private Task lastOperation = Task.CompletedTask;
    private string connectionString = "";
    private StoreState state;

    ~CommonDataDBManager() => Dispose(false);

    private enum StoreState
    {
        New,
        Open,
        /// <summary>For good: a late operation must not reach the next user's file.</summary>
        Closed,
    }

    public override void Init()
    {
        base.Init();
        OnOpen();
    }

    /// <summary>Opens the current user's database, creating the table or adding missing columns as needed.</summary>
    public void OnOpen()
    {
        if (state != StoreState.New)
        {
            CommonDataSDKLog.Warn(TAG, state == StoreState.Open ? "already inited" : "already closed");
            return;
        }

        // Writes from before the login have no user. They fail now instead of landing in this user's store.
        lastOperation.Wait();
        string folder = $"{Folders.Persistent}/commonData/{FileNames.Segment(CommonDataSDK.AppId)}"
            + $"/{CommonDataSDK.ServerType}/{FileNames.Segment(CommonDataSDK.UserId)}";
        CommonDataSDKLog.Log(TAG, "commonData DBPath : " + folder);
        string path = Path.Combine(folder, $"pluv_commonData_{GetDBVersion()}.db");
        try
        {
            Directory.CreateDirectory(folder);
            // The user service still has the records.
            if (DamagedDatabase.MoveAside(path))
                CommonDataSDKLog.Error(TAG, "The user store was damaged and is replaced.");
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, e);
        }

        connectionString = new SqliteConnectionStringBuilder { DataSource = path, Pooling = true }.ToString();
        CommonDataSDKLog.Log(TAG, "connectionString:" + connectionString);
        state = StoreState.Open;
        CreateUserTable();
    }

    public void CreateDefaultTable() => CreateUserTable();

    public void CreateUserTable()
    {
        try
        {
            using var access = new Access(this, write: true);
            // The journal mode is stored in the file, so later connections inherit it.
            SqliteHelper.ExecuteNoQuery(access.Command, "PRAGMA journal_mode=WAL");
            bool ok = SqliteHelper.CreateTable(access.Command, table_userColumns.TABLE_NAME, table_userColumns.CREATE_TABLE, null);
            if (ok)
                SqliteHelper.UpgradeTableField(access.Command, table_userColumns.TABLE_NAME, table_userColumns.FieldWarps);
            SetTableExist(table_userColumns.TABLE_NAME, ok);
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, $"CreateUserTable,exception:{e}");
        }
    }

    public int GetDBVersion() => BaseColumns.CURRENT_DATABASE_VERSION;

    /// <summary>Inserts a record, replacing any with the same user id. One without an id is ignored.</summary>
    public void ReplaceOrInsertUserInfo(UserInfo? userInfo)
    {
        if (HasId(userInfo))
            Queue(() => Write(userInfo!)).Wait();
    }

    /// <summary>Inserts or replaces the records in one transaction, except those without an id. Returns the number of rows written, 0 on failure.</summary>
    public int ReplaceOrInsertUserInfos(IReadOnlyCollection<UserInfo>? userInfos)
    {
        if (userInfos is not { Count: > 0 })
            return 0;
        int written = 0;
        Queue(() => written = Write([.. userInfos.Where(HasId)])).Wait();
        return written;
    }

    /// <summary>Reads a user's record; null if there is none or the read fails.</summary>
    public UserInfo? GetUserData(string? userId)
    {
        TryGetUserData(userId, out UserInfo? userInfo);
        return userInfo;
    }

    public List<UserInfo> GetAllUsers()
    {
        TryGetAllUsers(out List<UserInfo> users);
        return users;
    }

    /// <summary>Writes a record as it is now; the caller may change it at once.</summary>
    public async Task ReplaceOrInsertUserInfoAsync(UserInfo? userInfo)
    {
        if (dirty || !HasId(userInfo))
            return;
        UserInfo copy = userInfo!.Copy();
        await Queue(() => Write(copy));
    }

    public void ReplaceOrInsertUserInfosAsync(IReadOnlyCollection<UserInfo>? userInfos) => ReplaceOrInsertUserInfosTask(userInfos).Forget();

    /// <summary>Writes the records as they are now; the caller may change them and the list at once.</summary>
    public async Task<int> ReplaceOrInsertUserInfosTask(IReadOnlyCollection<UserInfo>? userInfos)
    {
        if (dirty || userInfos is not { Count: > 0 })
            return 0;
        List<UserInfo> copies = [.. userInfos.Where(HasId).Select(user => user.Copy())];
        int written = 0;
        await Queue(() => written = Write(copies));
        return written;
    }

    /// <summary>Reads a user's record, or null, and passes it to the callback on the main thread. No callback is made if the store is closed.</summary>
    public void GetUserDataAsync(string? userId, Action<UserInfo?>? action)
    {
        if (!dirty)
            Read().Forget();

        async Task Read()
        {
            UserInfo? userInfo = null;
            if (!string.IsNullOrEmpty(userId))
            {
                bool wasOpen = false;
                await Queue(() => wasOpen = TryGetUserData(userId, out userInfo));
                if (!wasOpen)
                    return;
            }

            if (!dirty)
                Callbacks.Run(action, userInfo);
        }
    }

    /// <summary>Reads all records and passes them to the callback on the main thread. No callback is made if the store is closed.</summary>
    public async Task GetAllUsersAsync(Action<List<UserInfo>>? action)
    {
        if (dirty)
            return;
        bool wasOpen = false;
        List<UserInfo> users = [];
        await Queue(() => wasOpen = TryGetAllUsers(out users));
        if (wasOpen && !dirty)
            Callbacks.Run(action, users);
    }

    /// <summary>Sets the marks of those accounts that are stored. Other fields stay as earlier writes leave them.</summary>
    internal async Task MarkDestroyed(Dictionary<string, int> accounts)
    {
        if (!dirty && accounts.Count > 0)
            await Queue(() => WriteMarks(Json.Write(accounts, JsonStyle.Members)));
    }

    /// <summary>Blocks until the pending writes and running operations finish, then closes the database. Later operations fail.</summary>
    public void Close()
    {
        if (state != StoreState.Open)
        {
            CommonDataSDKLog.Error(TAG, "already closed or havnt inited!");
            return;
        }

        lastOperation.Wait();
        try
        {
            // The lock is never disposed, because a late operation may still be waiting for it.
            gate.EnterWriteLock();
            state = StoreState.Closed;
            gate.ExitWriteLock();
            SqliteConnection.ClearAllPools();
            CommonDataSDKLog.Log(TAG, "Close datebase resources");
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, $"CloseConnection exception:{e}");
        }
    }

    public void Dispose(bool disposing)
    {
        Close();
        if (disposing)
            GC.SuppressFinalize(this);
    }

    public override void Destroy()
    {
        base.Destroy();
        Dispose(true);
    }

    public void SetTableExist(string tableName, bool exist)
    {
        lock (tableExist)
            tableExist[tableName] = exist;
    }

    private static bool HasId(UserInfo? userInfo) => !string.IsNullOrEmpty(userInfo?.userId);

    /// <summary>Runs an operation on the thread pool after all earlier ones.</summary>
    private Task Queue(Action operation)
    {
        // Waiting for an operation can run it on the main thread. What awaits it must not resume there, inside the call that waits.
        const TaskContinuationOptions options = TaskContinuationOptions.RunContinuationsAsynchronously;
        lock (queueing)
            return lastOperation = lastOperation.ContinueWith(_ => operation(), CancellationToken.None, options, TaskScheduler.Default);
    }

    private void Write(UserInfo userInfo)
    {
        string sql = $"REPLACE INTO {table_userColumns.TABLE_NAME}({table_userColumns.INSERT_STR}) VALUES({table_userColumns.INSERT_PARAM})";
        Write("ReplaceOrInsertUserInfo", sql, command =>
        {
            table_userColumns.SetParam(command.Parameters, userInfo);
            return command.ExecuteNonQuery();
        });
    }

    private int Write(List<UserInfo> userInfos)
    {
        // Build the rows before taking the write lock, which blocks lookups on the main thread.
        (string columns, List<object[]> rows) = table_userColumns.BuildBatchUpdateSql(userInfos);
        string sql = $"REPLACE INTO {table_userColumns.TABLE_NAME}{columns} VALUES({table_userColumns.INSERT_PARAM})";
        return rows.Count == 0 ? 0 : Write("ReplaceOrInsertUserInfos", sql, command =>
        {
            using SqliteTransaction transaction = command.Connection!.BeginTransaction();
            command.Transaction = transaction;
            table_userColumns.SetParam(command.Parameters, new UserInfo());
            int written = 0;
            foreach (object[] row in rows)
            {
                for (int i = 0; i < row.Length; i++)
                    command.Parameters[i].Value = row[i];
                written += command.ExecuteNonQuery();
            }

            transaction.Commit();
            return written;
        });
    }

    private void WriteMarks(string accounts) => Write("MarkDestroyed",
        $"UPDATE {table_userColumns.TABLE_NAME} SET destroyed = account.value FROM json_each(@accounts) AS account WHERE userId = account.key", command =>
        {
            command.Parameters.AddWithValue("@accounts", accounts);
            return command.ExecuteNonQuery();
        });

    private int Write(string operation, string sql, Func<SqliteCommand, int> write)
    {
        try
        {
            using var access = new Access(this, write: true);
            access.Command.CommandText = sql;
            return write(access.Command);
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, $"{operation},sql:{sql},exception:{e}");
            return 0;
        }
    }

    /// <summary>Returns false only if the store is closed. Any other failure gives true and a null record.</summary>
    private bool TryGetUserData(string? userId, out UserInfo? userInfo)
    {
        const string sql = $"SELECT * FROM {table_userColumns.TABLE_NAME} WHERE userId = @userId";
        userInfo = null;
        try
        {
            using var access = new Access(this, write: false);
            access.Command.Parameters.AddWithValue("@userId", (object?)userId ?? DBNull.Value);
            using SqliteDataReader reader = SqliteHelper.ExecuteQuery(access.Command, sql);
            if (reader.Read())
                userInfo = table_userColumns.FromReader(reader);
            return true;
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, $"GetUserData,sql:{sql},exception:{e}");
            return e is not ObjectDisposedException;
        }
    }

    /// <summary>Returns false only if the store is closed. Any other failure gives true and the rows read so far.</summary>
    private bool TryGetAllUsers(out List<UserInfo> users)
    {
        const string sql = $"SELECT * FROM {table_userColumns.TABLE_NAME}";
        users = [];
        try
        {
            using var access = new Access(this, write: false);
            using SqliteDataReader reader = SqliteHelper.ExecuteQuery(access.Command, sql);
            while (reader.Read())
                users.Add(table_userColumns.FromReader(reader));
            return true;
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, $"GetAllUsers,sql:{sql},exception:{e}");
            return e is not ObjectDisposedException;
        }
    }

    /// <summary>Holds the read or write lock and a dedicated connection for the duration of one operation.</summary>
    private sealed class Access : IDisposable
    {
        private readonly ReaderWriterLockSlim gate;
        private readonly bool write;
        private readonly SqliteConnection? connection;

        public Access(CommonDataDBManager store, bool write)
        {
            gate = store.gate;
            this.write = write;
            if (write)
                gate.EnterWriteLock();
            else
                gate.EnterReadLock();
            try
            {
                ObjectDisposedException.ThrowIf(store.state == StoreState.Closed, store);
                // Without a path the provider would open a temporary database.
                if (store.state == StoreState.New)
                    throw new InvalidOperationException("The user store is not open: CommonDataSDK.Init opens it.");
                connection = new SqliteConnection(store.connectionString);
                connection.Open();
                Command = connection.CreateCommand();
                // Still safe if the process is killed. A power failure may lose the last records, but they can be fetched again.
                if (write)
                    SqliteHelper.ExecuteNoQuery(Command, "PRAGMA synchronous=NORMAL");
            }
            catch
            {
                Dispose();
                throw;
            }
        }

        public SqliteCommand Command { get; }

        public void Dispose()
        {
            Command?.Dispose();
            connection?.Dispose();
            if (write)
                gate.ExitWriteLock();
            else
                gate.ExitReadLock();
        }
    }
}
