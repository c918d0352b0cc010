using System.Text.RegularExpressions;

namespace Tests.Shared;

/// <summary>A page in docs/, read for its code so that tests can run the examples.</summary>
internal sealed class DocPage(string name)
{
    private readonly string text = File.ReadAllText(Path.Combine(Repository, "docs", name));

    public static string Repository { get; } = Path.GetFullPath("../../../..", AppContext.BaseDirectory);

    /// <summary>The code blocks in order. A line with only a path in backticks, directly above a block, makes it a file.</summary>
    public IEnumerable<CodeBlock> Blocks => Regex.Matches(text, @"^(?:`([^`\n]+)`\n)?```(\w+)\n((?s:.*?))^```$", RegexOptions.Multiline)
        .Select(match => new CodeBlock(match.Groups[1].Success ? match.Groups[1].Value : null, match.Groups[2].Value, match.Groups[3].Value));

    /// <summary>The code in the last column of the tables.</summary>
    public IEnumerable<string> Examples => Regex.Matches(text, @"^\|.*\|(.*)\|$", RegexOptions.Multiline)
        .SelectMany(row => Regex.Matches(row.Groups[1].Value, "`([^`]+)`")).Select(match => match.Groups[1].Value);
}

internal sealed record CodeBlock(string? File, string Language, string Text);
