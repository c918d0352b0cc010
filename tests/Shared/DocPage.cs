using System.Text.RegularExpressions;

namespace Tests.Shared;

/// <summary>A page in docs/, read for its code blocks so that tests can run the examples.</summary>
internal sealed class DocPage(string name)
{
    public static string Repository { get; } = Path.GetFullPath("../../../..", AppContext.BaseDirectory);

    /// <summary>The code blocks in order. A line with only a path in backticks, directly above a block, makes it a file.</summary>
    public IReadOnlyList<CodeBlock> Blocks { get; } =
    [
        .. Regex.Matches(File.ReadAllText(Path.Combine(Repository, "docs", name)), @"^(?:`([^`\n]+)`\n)?```(\w+)\n((?s:.*?))^```$", RegexOptions.Multiline)
            .Select(match => new CodeBlock(match.Groups[1].Success ? match.Groups[1].Value : null, match.Groups[2].Value, match.Groups[3].Value)),
    ];
}

internal sealed record CodeBlock(string? File, string Language, string Text);
