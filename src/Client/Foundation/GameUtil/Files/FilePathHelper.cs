namespace QUON.GameUtil;

/// <summary>Path helpers that return an empty string instead of null.</summary>
public static class FilePathHelper
{
    /// <summary>Replaces backslashes with slashes.</summary>
    public static string PathNormalize(string? str) => str?.Replace('\\', '/') ?? "";

    public static string GetDirectoryName(string? path) => Path.GetDirectoryName(path) ?? "";

    public static string GetFileName(string? path) => Path.GetFileName(path) ?? "";

    public static string GetFileNameWithoutExtension(string? path) => Path.GetFileNameWithoutExtension(path) ?? "";

    /// <summary>The extension including its dot.</summary>
    public static string GetFileExtension(string? path) => Path.GetExtension(path) ?? "";

    public static string ReplaceFileExtension(string? path, string? extension) => Path.ChangeExtension(path, extension) ?? "";
}
