using Microsoft.Data.Sqlite;
using Plugins.OrvkUtilSDK;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>One column of the user table.</summary>
public sealed class table_userFieldWrap : FieldWarp
{
    /// <summary>The value to store.</summary>
    public new required Func<UserInfo?, object?> SetParam { get; init; }

    /// <summary>Sets the field from a column of the current row.</summary>
    public new required Action<UserInfo, SqliteDataReader, int> SetValue { get; init; }
}
