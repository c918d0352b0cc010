using Microsoft.Data.Sqlite;
using Plugins.OrvkUtilSDK;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>One column of the user table.</summary>
public sealed class table_userFieldWrap : FieldWarp
{
    /// <summary>Gets this column's value from a record.</summary>
    public new required Func<UserInfo?, object?> SetParam { get; init; }

    /// <summary>Sets a record's field from the given column of the reader's current row.</summary>
    public new required Action<UserInfo, SqliteDataReader, int> SetValue { get; init; }
}
