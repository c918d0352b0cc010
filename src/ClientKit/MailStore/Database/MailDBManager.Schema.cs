using Microsoft.Data.Sqlite;
using static Plugins.ORVKStageMailSDK.MailDBDefinition;

namespace Plugins.ORVKStageMailSDK;

internal sealed partial class MailDBManager
{
    private const int NewDatabasePullAllVersion = 5;
    private const string TextColumn = "TEXT NOT NULL DEFAULT ''";

    /// <summary>Creates the missing tables and migrates an older layout.</summary>
    public void HandleCreateTable()
    {
        createBasicTable(MAIL_TABLE, CREATE_TABLE_MAIL);
        if (createBasicTable(MAIL_CONTENT_TABLE, CREATE_TABLE_MAIL_CONTENT))
            persistence.putPullAllVersion(NewDatabasePullAllVersion);

        int stored = persistence.getLocalDBVersion();
        const int current = (int)MailDBVersionEnum.EnumDBVersion_Cur;
        if (stored >= current)
            return;
        // The step at index n takes version n to n + 1.
        Func<bool>[] steps =
        [
            CheckStatisticsColumn,
            CheckToRoleIdListColumn,
            () => checkColumnAndAdd(MAIL_TABLE, MAIL_COLUMN_ALLIANCE_ID),
            () => checkColumnAndAdd(MAIL_TABLE, MAIL_COLUMN_LIFE_TIME, "BIGINT"),
            () => checkColumnAndAdd(MAIL_TABLE, MAIL_COLUMN_SUB_TITLE),
        ];
        // After a failure the stored version stays, so that the next start tries again.
        if (!steps.Skip(stored).All(step => step()))
            return;
        persistence.setLocalDBVersion(current);
        StoreLog.Event($"{TAG}-数据库版本升级,fromVersion(EnumDBVersion_{stored})--->toVersion(EnumDBVersion_{current})");
    }

    /// <summary>True when this call created the table, with its indexes.</summary>
    public bool createBasicTable(string tableName, string tableDef)
    {
        bool created = false;
        Run("createBasicTable err:", Transaction.Write, command =>
        {
            if (HasTable(command, tableName))
                return;
            command.Execute(tableDef);
            created = true;
            Array.ForEach(IndexesOf(tableName), command.Execute);
        }, needCheckInit: false);
        return created;
    }

    public bool isTableExists(string tableName) => ReadValue("isTableExists err:", fallback: false, command => HasTable(command, tableName));

    public bool CheckStatisticsColumn() =>
        AddColumns(MAIL_TABLE, MAIL_COLUMN_STATISTICS_DATA, $"{MAIL_COLUMN_ORDER} TINYINT DEFAULT 0", $"{MAIL_COLUMN_STATISTICS_DATA} {TextColumn}");

    public bool CheckToRoleIdListColumn() => AddColumns(MAIL_TABLE, MAIL_COLUMN_TO_ROLE_ID_LIST, $"{MAIL_COLUMN_TO_ROLE_ID_LIST} TEXT NOT NULL DEFAULT '[]'");

    /// <summary>Adds a text column unless the table has it. The names become SQL: pass constants only.</summary>
    public bool checkColumnAndAdd(string tableName, string columnName) => AddColumns(tableName, columnName, $"{columnName} {TextColumn}");

    /// <summary>Adds a number column unless the table has it. The names become SQL: pass constants only.</summary>
    public bool checkColumnAndAdd(string tableName, string columnName, string colType) =>
        AddColumns(tableName, columnName, $"{columnName} {colType} NOT NULL DEFAULT 0");

    public bool IsWALModel() => ReadValue("IsWALModel err:", fallback: false, command =>
    {
        string mode = command.First("pragma journal_mode", "");
        StoreLog.Info($"{TAG}GetWALModel theMode is:{mode}");
        return mode == "wal";
    });

    public bool SetWALModel() => IsWALModel() || ReadValue("SetWALModel err:", fallback: false, command =>
    {
        string mode = command.First("pragma journal_mode=WAL", "");
        StoreLog.Info(TAG + "SetWALModel dataReader--True");
        StoreLog.Info($"{TAG}SetWALModel theMode is:{mode}");
        return mode == "wal";
    });

    public bool SetDELETEModel() =>
        !IsWALModel() || ReadValue("SetDELETEModel err:", fallback: false, command => command.First("pragma journal_mode=DELETE", "") == "delete");

    private static bool HasTable(SqliteCommand command, string tableName) =>
        command.First($"select count(*) from sqlite_master where type = 'table' and name = {command.Bind(tableName)}", 0L) > 0;

    private static string[] IndexesOf(string tableName) => tableName switch
    {
        MAIL_TABLE =>
        [
            CREATE_TABLE_MAIL_INDEX_MAIL_ID, CREATE_TABLE_MAIL_INDEX_MAIL_TYPE,
            CREATE_TABLE_MAIL_INDEX_MAIL_CREATETIME, CREATE_TABLE_MAIL_INDEX_MAIL_UPDATETIME,
        ],
        MAIL_CONTENT_TABLE => [CREATE_TABLE_MAILCONTENT_INDEX_MAIL_ID],
        _ => [],
    };

    /// <summary>Adds the columns unless the table's definition mentions <paramref name="marker"/>. False when that failed.</summary>
    private bool AddColumns(string tableName, string marker, params string[] definitions) => Run("CheckStatisticsColum err:", Transaction.Write, command =>
    {
        if (command.Rows($"select 1 from sqlite_master where name = {command.Bind(tableName)} and sql like {command.Bind($"%{marker}%")}").Any())
            return;
        foreach (string definition in definitions)
            command.Execute($"ALTER TABLE {tableName} ADD {definition}");
    }, needCheckInit: false);
}
