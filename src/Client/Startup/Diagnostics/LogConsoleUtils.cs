namespace LogConsole;

/// <summary>Formats clickable links for the log console.</summary>
public static class LogConsoleUtils
{
    public static string FormatAHrefContent(string path, int line, string content) => $"<a href=\"{path}\" line=\"{line}\"> {content} </a>";

    /// <summary>A link to a file; just the path if the file doesn't exist.</summary>
    public static string FormatSelectObjectLog(string path, string? content) =>
        File.Exists(path) ? FormatAHrefContent(path, LogConsoleDefine.ObjectLineDefine, LogConsoleDefine.ObjectTag + Text(path, content)) : path;

    /// <summary>A link to a folder; just the content if the folder doesn't exist.</summary>
    public static string? FormatOpenForderLog(string path, string? content) =>
        Directory.Exists(path) ? FormatAHrefContent(path, LogConsoleDefine.ForderLineDefine, LogConsoleDefine.ForderTag + Text(path, content)) : content;

    private static string Text(string path, string? content) => string.IsNullOrEmpty(content) ? path : content;
}
