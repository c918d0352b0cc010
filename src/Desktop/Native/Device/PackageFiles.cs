using Engine.Application;

namespace Desktop.Native;

/// <summary>Access to the files shipped with the client. Paths come from downloaded manifests, so any that escape the folder are rejected.</summary>
internal static class PackageFiles
{
    public static bool Exists(string path) => File.Exists(ResolveInside(Folders.Streaming, path));

    /// <summary>Returns the relative paths of all files below a packaged folder.</summary>
    public static string[] List(string folder)
    {
        string root = ResolveInside(Folders.Streaming, folder) ?? throw OutsidePackage(folder);
        return Directory.Exists(root)
            ? Array.ConvertAll(Directory.GetFiles(root, "*", SearchOption.AllDirectories), file => Path.GetRelativePath(root, file).Replace('\\', '/'))
            : [];
    }

    /// <summary>Copies a packaged file through a temporary file, so that the target is never partly written.</summary>
    public static void Copy(string source, string target)
    {
        string temporary = target + ".part";
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(target))!);
        File.Copy(ResolveInside(Folders.Streaming, source) ?? throw OutsidePackage(source), temporary, overwrite: true);
        HeldFiles.Replace(temporary, target);
    }

    /// <summary>Resolves a path relative to a folder. Returns null if the result is outside that folder.</summary>
    public static string? ResolveInside(string folder, string path)
    {
        string root = Path.GetFullPath(folder), full = Path.GetFullPath(Path.Combine(root, path));
        return full == root || full.StartsWith(root + Path.DirectorySeparatorChar, StringComparison.Ordinal) ? full : null;
    }

    private static ArgumentException OutsidePackage(string path) => new($"\"{path}\" is outside the streaming folder.");
}
