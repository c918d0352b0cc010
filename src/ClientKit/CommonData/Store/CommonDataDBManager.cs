using ClientKit;
using Engine.Application;
using Microsoft.Data.Sqlite;
using ORVKStageChatSDK.DB;
using Plugins.OrvkUtilSDK;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>
/// Keeps the records of users in a database, one for each application, server type and user. The plain operations work on the caller's thread,
/// the asynchronous ones on a thread of the pool, and answer on the main thread. A failure is logged and answered with nothing.
/// </summary>
public sealed class CommonDataDBManager : BaseManager<CommonDataDBManager>
{
    private readonly ReaderWriterLockSlim gate = new(LockRecursionPolicy.NoRecursion);
    private readonly Dictionary<string, bool> tableExist = [];
    private string connectionString = "";
    private bool isOpen, isClosed;

    ~CommonDataDBManager() => Dispose(false);

    public override void Init()
    {
        base.Init();
        OnOpen();
    }

    /// <summary>Opens the database of the present identity and brings its table up to date.</summary>
    public void OnOpen()
    {
        if (isOpen)
        {
            CommonDataSDKLog.Warn(TAG, "already inited");
            return;
        }

        string folder = $"{Folders.Persistent}/commonData/{FileNames.Segment(CommonDataSDK.AppId)}/{CommonDataSDK.ServerType}/{FileNames.Segment(CommonDataSDK.UserId)}";
        CommonDataSDKLog.Log(TAG, "commonData DBPath : " + folder);
        try
        {
            Directory.CreateDirectory(folder);
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, e);
        }

        connectionString = new SqliteConnectionStringBuilder
        {
            DataSource = Path.Combine(folder, $"pluv_commonData_{GetDBVersion()}.db"),
            Pooling = true,
        }.ToString();
        CommonDataSDKLog.Log(TAG, "connectionString:" + connectionString);
        isOpen = true;
        CreateUserTable();
    }

    public void CreateDefaultTable() => CreateUserTable();

    public void CreateUserTable()
    {
        try
        {
            using var access = new Access(this, write: true);
            // Stays with the file: every later connection has it too.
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

    /// <summary>Writes a record over the one of the same user.</summary>
    public void ReplaceOrInsertUserInfo(UserInfo? userInfo)
    {
        if (userInfo == null)
            return;
        string sql = $"REPLACE INTO {table_userColumns.TABLE_NAME}({table_userColumns.INSERT_STR}) VALUES({table_userColumns.INSERT_PARAM})";
        try
        {
            using var access = new Access(this, write: true);
            table_userColumns.SetParam(access.Command.Parameters, userInfo);
            SqliteHelper.ExecuteNoQuery(access.Command, sql);
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, $"ReplaceOrInsertUserInfo,sql:{sql},exception:{e}");
        }
    }

    /// <summary>Writes all records or none; the number of rows written.</summary>
    public int ReplaceOrInsertUserInfos(IReadOnlyCollection<UserInfo>? userInfos)
    {
        if (userInfos is not { Count: > 0 })
            return 0;
        // Before the lock: lookups of the main thread wait for it.
        (string columns, List<object[]> rows) = table_userColumns.BuildBatchUpdateSql(userInfos);
        string sql = $"REPLACE INTO {table_userColumns.TABLE_NAME}{columns} VALUES({table_userColumns.INSERT_PARAM})";
        try
        {
            using var access = new Access(this, write: true);
            using SqliteTransaction transaction = access.Command.Connection!.BeginTransaction();
            int written = RowWriter.Write(access.Command.Connection, sql, rows);
            transaction.Commit();
            return written;
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, $"ReplaceOrInsertUserInfos,sql:{sql},exception:{e}");
            return 0;
        }
    }

    /// <summary>The stored record; null when there is none.</summary>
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

    public async Task ReplaceOrInsertUserInfoAsync(UserInfo? userInfo)
    {
        if (dirty)
            return;
        await Await.PoolThread();
        ReplaceOrInsertUserInfo(userInfo);
        await Await.MainThread();
    }

    public void ReplaceOrInsertUserInfosAsync(IReadOnlyCollection<UserInfo>? userInfos) => ReplaceOrInsertUserInfosTask(userInfos).Forget();

    public async Task<int> ReplaceOrInsertUserInfosTask(IReadOnlyCollection<UserInfo>? userInfos)
    {
        if (dirty)
            return 0;
        await Await.PoolThread();
        int written = ReplaceOrInsertUserInfos(userInfos);
        await Await.MainThread();
        return written;
    }

    /// <summary>Nobody is called back once the store is closed.</summary>
    public void GetUserDataAsync(string? userId, Action<UserInfo?>? action)
    {
        if (dirty)
            return;
        if (string.IsNullOrEmpty(userId))
            action?.Invoke(null);
        else
            Read().Forget();

        async Task Read()
        {
            await Await.PoolThread();
            bool isAnswer = TryGetUserData(userId, out UserInfo? userInfo);
            await Await.MainThread();
            if (isAnswer)
                action?.Invoke(userInfo);
        }
    }

    /// <summary>Nobody is called back once the store is closed.</summary>
    public async Task GetAllUsersAsync(Action<List<UserInfo>>? action)
    {
        if (dirty)
            return;
        await Await.PoolThread();
        bool isAnswer = TryGetAllUsers(out List<UserInfo> users);
        await Await.MainThread();
        if (isAnswer)
            action?.Invoke(users);
    }

    /// <summary>The ids of all stored users.</summary>
    internal async Task<HashSet<string>> GetUserIdsAsync()
    {
        var ids = new HashSet<string>();
        await Await.PoolThread();
        const string sql = $"SELECT userId FROM {table_userColumns.TABLE_NAME} WHERE userId IS NOT NULL";
        try
        {
            using var access = new Access(this, write: false);
            using SqliteDataReader reader = SqliteHelper.ExecuteQuery(access.Command, sql);
            while (reader.Read())
                ids.Add(reader.GetString(0));
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, $"GetUserIdsAsync,sql:{sql},exception:{e}");
        }

        await Await.MainThread();
        return ids;
    }

    /// <summary>Waits for the operations under way; those that come later fail.</summary>
    public void Close()
    {
        if (!isOpen)
        {
            CommonDataSDKLog.Error(TAG, "already closed or havnt inited!");
            return;
        }

        isOpen = false;
        try
        {
            // The lock itself is never disposed: a late operation may still wait for it.
            gate.EnterWriteLock();
            isClosed = true;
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

    /// <summary>False when the store is closed.</summary>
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

    /// <summary>False when the store is closed. After another failure the rows read before it are there.</summary>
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

    /// <summary>The lock and a connection of its own for one operation.</summary>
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
                ObjectDisposedException.ThrowIf(store.isClosed, store);
                // Without a path the provider would open a temporary database.
                if (store.connectionString.Length == 0)
                    throw new InvalidOperationException("The user store is not open: CommonDataSDK.Init opens it.");
                connection = new SqliteConnection(store.connectionString);
                connection.Open();
                Command = connection.CreateCommand();
                // A killed program loses nothing. A power cut may take the last records, but the service has them.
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
