using Engine.Application;

namespace Desktop.Native;

/// <summary>The files that came with the program. Names come from downloaded lists: none may lead out of the folder.</summary>
internal static class PackageFiles
{
    public static bool Exists(string path) => File.Exists(Inside(Folders.Streaming, path));

    /// <summary>The names of all files below a folder, relative to it.</summary>
    public static string[] In(string folder)
    {
        string root = Inside(Folders.Streaming, folder) ?? throw Outside(folder);
        return Directory.Exists(root)
            ? Array.ConvertAll(Directory.GetFiles(root, "*", SearchOption.AllDirectories), file => Path.GetRelativePath(root, file).Replace('\\', '/'))
            : [];
    }

    /// <summary>Copies a file to a place outside. It is whole when it appears there.</summary>
    public static void Copy(string source, string target)
    {
        string unfinished = target + ".part";
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(target))!);
        File.Copy(Inside(Folders.Streaming, source) ?? throw Outside(source), unfinished, overwrite: true);
        File.Move(unfinished, target, overwrite: true);
    }

    /// <summary>The full path of something in a folder; null when it lies elsewhere.</summary>
    public static string? Inside(string folder, string path)
    {
        string root = Path.GetFullPath(folder), full = Path.GetFullPath(Path.Combine(root, path));
        return full == root || full.StartsWith(root + Path.DirectorySeparatorChar, StringComparison.Ordinal) ? full : null;
    }

    private static ArgumentException Outside(string path) => new($"\"{path}\" leads out of the package.");
}
