using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace ClientKit;

/// <summary>
/// Writes many rows through one prepared statement, binding parameters by position.
/// The ADO.NET provider looks up every parameter by name for each row, which costs more than the write itself.
/// </summary>
internal static class RowWriter
{
    /// <summary>Executes the statement once per row and returns the total number of rows changed.</summary>
    public static int Write(SqliteConnection connection, string sql, IReadOnlyList<object[]> rows)
    {
        SQLitePCL.sqlite3 database = connection.Handle!;
        Check(sqlite3_prepare_v2(database, sql, out SQLitePCL.sqlite3_stmt statement), database);
        using (statement)
        {
            int written = 0;
            foreach (object[] row in rows)
            {
                for (int i = 0; i < row.Length; i++)
                    Check(Bind(statement, i + 1, row[i]), database);
                Check(sqlite3_step(statement), database);
                written += sqlite3_changes(database);
                Check(sqlite3_reset(statement), database);
            }

            return written;
        }
    }

    private static int Bind(SQLitePCL.sqlite3_stmt statement, int index, object value) => value switch
    {
        int number => sqlite3_bind_int(statement, index, number),
        long number => sqlite3_bind_int64(statement, index, number),
        string text => sqlite3_bind_text(statement, index, text),
        _ => throw new ArgumentException($"Values of type {value.GetType()} cannot be bound to a column."),
    };

    private static void Check(int result, SQLitePCL.sqlite3 database)
    {
        if (result is not (SQLITE_OK or SQLITE_DONE))
            SqliteException.ThrowExceptionForRC(result, database);
    }
}
