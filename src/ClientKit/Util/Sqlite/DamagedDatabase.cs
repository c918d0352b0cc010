using Microsoft.Data.Sqlite;

namespace ClientKit;

/// <summary>Recognizes and removes database files that SQLite can't read any more. Use it only for copies of what a service holds.</summary>
internal static class DamagedDatabase
{
    private const int Malformed = 11, NotADatabase = 26;

    /// <summary>Renames a damaged file, so that a new one can be started. Returns whether it was damaged. Call it before the file is opened.</summary>
    public static bool MoveAside(string path)
    {
        if (!File.Exists(path) || IsSound(path))
            return false;
        File.Move(path, path + ".damaged", overwrite: true);
        // SQLite would apply them to the next file of this name.
        foreach (string suffix in (string[])["-journal", "-wal", "-shm"])
            File.Delete(path + suffix);
        return true;
    }

    private static bool IsSound(string path)
    {
        try
        {
            using var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
            connection.Open();
            using var check = new SqliteCommand("PRAGMA quick_check(1)", connection);
            return check.ExecuteScalar() is "ok";
        }
        catch (SqliteException e) when (e.SqliteErrorCode is Malformed or NotADatabase)
        {
            return false;
        }
    }
}
