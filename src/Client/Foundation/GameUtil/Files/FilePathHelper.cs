namespace QUON.GameUtil;

/// <summary>Parts of paths.</summary>
public static class FilePathHelper
{
    /// <summary>The path with "/" for every backslash.</summary>
    public static string PathNormalize(string? str) => str?.Replace('\\', '/') ?? "";

    public static string GetDirectoryName(string? path) => Path.GetDirectoryName(path) ?? "";

    public static string GetFileName(string? path) => Path.GetFileName(path) ?? "";

    public static string GetFileNameWithoutExtension(string? path) => Path.GetFileNameWithoutExtension(path) ?? "";

    /// <summary>The extension with its point.</summary>
    public static string GetFileExtension(string? path) => Path.GetExtension(path) ?? "";

    public static string ReplaceFileExtension(string? path, string? extension) => Path.ChangeExtension(path, extension) ?? "";
}
