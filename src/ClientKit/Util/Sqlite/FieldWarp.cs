using System.Data;
using Microsoft.Data.Sqlite;

namespace Plugins.OrvkUtilSDK;

/// <summary>One column of a table.</summary>
public class FieldWarp
{
    public string ColumnName = "";

    /// <summary>The name of its index, empty without one.</summary>
    public string IndexName = "";

    /// <summary>What stands behind the name where the column is defined: type and constraints.</summary>
    public string SqlType = "";

    public DbType DbType;

    /// <summary>Gives the value to store from a record.</summary>
    public Func<object?, object?>? SetParam;

    /// <summary>Sets a record's field from a column of the current row.</summary>
    public Action<object, SqliteDataReader, int>? SetValue;
}
