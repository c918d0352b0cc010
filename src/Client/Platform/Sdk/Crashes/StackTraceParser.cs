using System.Text.RegularExpressions;

namespace KXSDK.Extend.StageCrash;

/// <summary>Parses stack traces into frames.</summary>
public static class StackTraceParser
{
    private const string Arguments = @"\s?\(.*\)";
    private const string WithoutFile = @"(?<class>[^\s]+)\.(?<method>[^\s\.]+)" + Arguments;
    private const string WithFile = WithoutFile + @" .*[/|\\](?<file>.+):(?<line>\d+)";
    private const string NoFile = "<filename unknown>";

    // Backtracking is faster on ordinary lines, but takes minutes for some long ones.
    private const int LongLine = 300;

    private static readonly FramePattern[] patterns = [new(WithFile), new(WithoutFile)];
    private static readonly string[] lineBreaks = OperatingSystem.IsWindows() ? ["\r\n", "\n"] : ["\n"];

    /// <summary>Returns one frame per line, skipping lines that don't match exactly one frame.</summary>
    public static Dictionary<string, string>[] ParseStackTraceString(string stackTrace)
    {
        var frames = new List<Dictionary<string, string>>();
        foreach (string line in stackTrace.Split(lineBreaks, StringSplitOptions.None))
        {
            foreach (FramePattern pattern in patterns)
            {
                Match match = pattern.For(line).Match(line);
                if (!match.Success || match.NextMatch().Success)
                    continue;
                if (FrameOf(match, line) is { } frame)
                    frames.Add(frame);
                break;
            }
        }

        return [.. frames];
    }

    /// <summary>Parses one line with the given regex. Returns null if it doesn't capture a class and a method.</summary>
    public static Dictionary<string, string>? ParseFrameString(string regex, string frameString) => FrameOf(Regex.Match(frameString, regex), frameString);

    private static Dictionary<string, string>? FrameOf(Match match, string frameString)
    {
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

    private sealed class FramePattern(string pattern)
    {
        // The greedy class always begins at the start of a word; saying so spares the failing lines most attempts.
        private readonly Regex ordinary = new(@"(?<!\S)" + pattern);
        private readonly Lazy<Regex> linear = new(() => new Regex(pattern, RegexOptions.NonBacktracking));

        public Regex For(string line) => line.Length < LongLine ? ordinary : linear.Value;
    }
}
