using Microsoft.Data.Sqlite;

namespace Plugins.ORVKStageMailSDK;

/// <summary>Runs statements on a pooled command. Values are bound while the text is built, and unbound when the statement has run.</summary>
internal static class MailStatements
{
    /// <summary>Binds a value and returns its parameter name for the statement text. Null is bound as "", as no text column allows NULL.</summary>
    public static string Bind(this SqliteCommand command, object? value) =>
        command.Parameters.AddWithValue("@p" + command.Parameters.Count, value ?? "").ParameterName;

    /// <summary>Binds each value and returns the list in parentheses, for IN.</summary>
    public static string BindAll<T>(this SqliteCommand command, IEnumerable<T> values) =>
        $"({string.Join(',', values.Select(value => command.Bind(value)))})";

    /// <summary>A further condition that leaves out the given values of a column; "" when there are none.</summary>
    public static string AndNotIn<T>(this SqliteCommand command, string column, IReadOnlyCollection<T>? values) =>
        values is { Count: > 0 } ? $" and {column} not in {command.BindAll(values)}" : "";

    public static void Execute(this SqliteCommand command, string sql)
    {
        MailDBManager.ExecuteNoQuery(command, sql);
        command.Parameters.Clear();
    }

    /// <summary>Yields the same reader once per row, and closes it when the enumeration ends.</summary>
    public static IEnumerable<SqliteDataReader> Rows(this SqliteCommand command, string sql)
    {
        try
        {
            using SqliteDataReader reader = MailDBManager.ExecuteQuery(command, sql);
            while (reader.Read())
                yield return reader;
        }
        finally
        {
            command.Parameters.Clear();
        }
    }

    /// <summary>The first column of the first row, or <paramref name="missing"/> without a row.</summary>
    public static T First<T>(this SqliteCommand command, string sql, T missing) =>
        command.Rows(sql).Select(row => row.GetFieldValue<T>(0)).FirstOrDefault(missing);
}
