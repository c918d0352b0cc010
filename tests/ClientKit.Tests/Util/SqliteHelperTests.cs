/*
 * Runs SqliteHelper's schema functions on a real SQLite database in memory. Each test gets a fresh
 * connection and one command, which the helper reuses for all its statements.
 */
using Microsoft.Data.Sqlite;
using Plugins.OrvkUtilSDK;

namespace ClientKit.Tests.Util;

public sealed class SqliteHelperTests : IDisposable
{
    /// <summary>
    /// A database in memory lives only as long as its connection is open, so the connection is kept
    /// until Dispose.
    /// </summary>
    private readonly SqliteConnection connection = new("Data Source=:memory:");
    private readonly SqliteCommand command;

    public SqliteHelperTests()
    {
        connection.Open();
        command = connection.CreateCommand();
    }

    public void Dispose()
    {
        command.Dispose();
        connection.Dispose();
    }

    [Fact]
    public void A_table_and_its_indexes_are_created_atomically()
    {
        const string table = "CREATE TABLE t(a TEXT)", index = "CREATE INDEX i ON t(a)";
        // The second index names a missing column. Its failure must also undo the table created
        // before it.
        Assert.False(SqliteHelper.CreateTable(command, "t", table, [index, "CREATE INDEX j ON t(missing)"]));
        Assert.False(SqliteHelper.CheckTableExists(command, "t"));
        Assert.True(SqliteHelper.CreateTable(command, "t", table, [index]));
        // The table exists by now, so the call succeeds without running the invalid statement.
        Assert.True(SqliteHelper.CreateTable(command, "t", "no statement", null));
        SqliteHelper.DropTable(command, "t");
        Assert.False(SqliteHelper.CheckTableExists(command, "t"));
    }

    [Fact]
    public void Missing_columns_are_added_until_one_fails()
    {
        SqliteHelper.ExecuteNoQuery(command, "CREATE TABLE t(a TEXT)");
        SqliteHelper.UpgradeTableField(command, "t", null);
        // "a" exists and is skipped, "b" is added. "A" isn't recognized as existing, but SQLite
        // ignores case in column names and rejects it, so "c" is never tried.
        SqliteHelper.UpgradeTableField(command, "t", [Column("a"), Column("b"), Column("A"), Column("c")]);
        using SqliteDataReader reader = SqliteHelper.ExecuteQuery(command, "SELECT * FROM t");
        Assert.Equal(["a", "b"], Enumerable.Range(0, reader.FieldCount).Select(reader.GetName));

        static FieldWarp Column(string name) => new() { ColumnName = name, SqlType = "TEXT" };
    }
}
