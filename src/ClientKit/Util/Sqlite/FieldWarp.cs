using System.Data;
using Microsoft.Data.Sqlite;

namespace Plugins.OrvkUtilSDK;

/// <summary>One column of a table.</summary>
public class FieldWarp
{
    public string ColumnName = "";

    /// <summary>The name of the column's index; empty if it has none.</summary>
    public string IndexName = "";

    /// <summary>The column's SQL type and constraints, such as "TEXT PRIMARY KEY".</summary>
    public string SqlType = "";

    public DbType DbType;

    /// <summary>Gets this column's value from a record.</summary>
    public Func<object?, object?>? SetParam;

    /// <summary>Sets a record's field from a column of the current row.</summary>
    public Action<object, SqliteDataReader, int>? SetValue;
}
