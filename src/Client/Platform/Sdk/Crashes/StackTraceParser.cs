using System.Text.RegularExpressions;

namespace KXSDK.Extend.StageCrash;

/// <summary>Parses stack traces into frames.</summary>
public static class StackTraceParser
{
    private const string Arguments = @"\s?\(.*\)";
    private const string WithoutFile = @"(?<class>[^\s]+)\.(?<method>[^\s\.]+)" + Arguments;
    private const string WithFile = WithoutFile + @" .*[/|\\](?<file>.+):(?<line>\d+)";
    private const string NoFile = "<filename unknown>";

    private static readonly string[] lineBreaks = OperatingSystem.IsWindows() ? ["\r\n", "\n"] : ["\n"];

    /// <summary>Returns one frame per line, skipping lines that don't match exactly one frame.</summary>
    public static Dictionary<string, string>[] ParseStackTraceString(string stackTrace)
    {
        var frames = new List<Dictionary<string, string>>();
        foreach (string line in stackTrace.Split(lineBreaks, StringSplitOptions.None))
        {
            string? pattern = Regex.Count(line, WithFile) == 1 ? WithFile : Regex.Count(line, WithoutFile) == 1 ? WithoutFile : null;
            if (pattern != null && ParseFrameString(pattern, line) is { } frame)
                frames.Add(frame);
        }

        return [.. frames];
    }

    /// <summary>Parses one line with the given regex. Returns null if it doesn't capture a class and a method.</summary>
    public static Dictionary<string, string>? ParseFrameString(string regex, string frameString)
    {
        Match match = Regex.Match(frameString, regex);
        if (!match.Groups["class"].Success || !match.Groups["method"].Success)
            return null;
        string type = match.Groups["class"].Value;
        string file = match.Groups["file"].Success ? match.Groups["file"].Value : type;
        string line = match.Groups["line"].Success ? match.Groups["line"].Value : "0";
        if (file == NoFile)
            (file, line) = (type, "0");
        int locationStart = frameString.IndexOf("(at", StringComparison.Ordinal);
        return new()
        {
            ["class"] = type,
            ["method"] = match.Groups["method"].Value,
            ["file"] = file,
            ["line"] = line,
            ["symbol"] = locationStart > 0 ? frameString[..(locationStart - 1)] : "",
        };
    }
}
