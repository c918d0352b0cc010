using System.Text.Json;

namespace Builder;

/// <summary>The content can't be built as it is; the message says what to change.</summary>
public sealed class ContentException(string message) : Exception(message)
{
    /// <summary>Names the file and the line of a JSON error. The serializer counts lines from 0.</summary>
    public static ContentException Of(string path, JsonException e, string problem = "is not valid JSON")
    {
        string line = e.LineNumber is { } number ? $"({number + 1})" : "";
        int position = e.Message.IndexOf(" LineNumber:", StringComparison.Ordinal);
        return new ContentException($"{path}{line} {problem}: {(position < 0 ? e.Message : e.Message[..position].TrimEnd(' ', '|'))}");
    }
}
