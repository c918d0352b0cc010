using Microsoft.Data.Sqlite;

namespace Plugins.OrvkUtilSDK;

/// <summary>Runs SQL and manages tables through a command on an open connection. The Execute methods throw on errors; the others log them.</summary>
public static class SqliteHelper
{
    private const string TAG = nameof(SqliteHelper);

    /// <summary>Runs a query. The caller must dispose the returned reader.</summary>
    public static SqliteDataReader ExecuteQuery(SqliteCommand sqlCmd, string queryString)
    {
        sqlCmd.CommandText = queryString;
        return sqlCmd.ExecuteReader();
    }

    public static void ExecuteNoQuery(SqliteCommand sqlCmd, string queryString)
    {
        sqlCmd.CommandText = queryString;
        sqlCmd.ExecuteNonQuery();
    }

    public static bool CheckTableExists(SqliteCommand command, string table)
    {
        const string sql = "SELECT count(*) FROM sqlite_master WHERE type = 'table' AND name = @table";
        try
        {
            using var parameter = new OneParameter(command, "@table", table);
            using SqliteDataReader reader = ExecuteQuery(command, sql);
            return reader.Read() && reader.GetInt64(0) > 0;
        }
        catch (Exception e)
        {
            UtilSDKV2Log.Error(TAG, $"CheckTableExists,sql:{sql},exception:{e}");
            return false;
        }
    }

    /// <summary>Creates a table and its indexes in one transaction. Returns true on success or if the table already exists.</summary>
    public static bool CreateTable(SqliteCommand command, string tableName, string tableDef, string[]? tableIndexs)
    {
        if (CheckTableExists(command, tableName))
            return true;
        string indexStr = "";
        try
        {
            using SqliteTransaction transaction = command.Connection!.BeginTransaction();
            command.Transaction = transaction;
            ExecuteNoQuery(command, tableDef);
            if (tableIndexs != null)
            {
                indexStr = string.Join(' ', tableIndexs);
                foreach (string index in tableIndexs)
                    ExecuteNoQuery(command, index);
            }

            transaction.Commit();
            return true;
        }
        catch (Exception e)
        {
            UtilSDKV2Log.Error(TAG, $"CreateTable,tableDef:{tableDef},indexStr:{indexStr},exception:{e}");
            return false;
        }
        finally
        {
            command.Transaction = null;
        }
    }

    /// <summary>Adds the columns that a table lacks.</summary>
    public static void UpgradeTableField(SqliteCommand command, string tableName, IReadOnlyList<FieldWarp>? fieldWarps)
    {
        if (fieldWarps == null)
            return;
        string sql = "SELECT name FROM pragma_table_info(@table)";
        try
        {
            var present = new HashSet<string>(StringComparer.Ordinal);
            using (new OneParameter(command, "@table", tableName))
            using (SqliteDataReader reader = ExecuteQuery(command, sql))
            {
                while (reader.Read())
                    present.Add(reader.GetString(0));
            }

            foreach (FieldWarp missing in fieldWarps.Where(field => !present.Contains(field.ColumnName)))
            {
                sql = $"ALTER TABLE {Quoted(tableName)} ADD COLUMN {Quoted(missing.ColumnName)} {missing.SqlType}";
                ExecuteNoQuery(command, sql);
            }
        }
        catch (Exception e)
        {
            UtilSDKV2Log.Error(TAG, $"sql:{sql},exception:{e}");
        }
    }

    public static void DropTable(SqliteCommand command, string table)
    {
        string sql = "DROP TABLE IF EXISTS " + Quoted(table);
        try
        {
            ExecuteNoQuery(command, sql);
        }
        catch (Exception e)
        {
            UtilSDKV2Log.Error(TAG, $"DropTable,sql:{sql},exception:{e}");
        }
    }

    private static string Quoted(string name) => "\"" + name.Replace("\"", "\"\"") + "\"";

    /// <summary>Adds a parameter to a command and removes it on dispose, so that the command can be reused.</summary>
    private readonly struct OneParameter : IDisposable
    {
        private readonly SqliteCommand command;
        private readonly SqliteParameter parameter;

        public OneParameter(SqliteCommand command, string name, string value)
        {
            this.command = command;
            parameter = command.Parameters.AddWithValue(name, value);
        }

        public void Dispose() => command.Parameters.Remove(parameter);
    }
}
