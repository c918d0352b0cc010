using Microsoft.Data.Sqlite;

namespace ClientKit;

/// <summary>Recognizes and removes database files that SQLite can't read any more. Use it only for copies of what a service holds.</summary>
internal static class DamagedDatabase
{
    private const int Malformed = 11, NotADatabase = 26;

    public static bool IsReportedBy(Exception e) => e is SqliteException { SqliteErrorCode: Malformed or NotADatabase };

    /// <summary>Renames the file, replacing an earlier damaged one. All its connections must be closed. Throws if it can't be renamed.</summary>
    public static void MoveAside(string path)
    {
        File.Move(path, path + ".damaged", overwrite: true);
        // SQLite would apply them to the next file of this name.
        foreach (string suffix in (string[])["-journal", "-wal", "-shm"])
            File.Delete(path + suffix);
    }
}
