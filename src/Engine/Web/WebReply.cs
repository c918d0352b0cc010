using System.Net.Http.Headers;
using System.Text;

namespace Engine.Web;

/// <summary>What a server answered.</summary>
public sealed class WebReply
{
    private readonly Dictionary<string, string> headers = new(StringComparer.OrdinalIgnoreCase);
    private readonly Encoding encoding = Encoding.UTF8;

    internal WebReply(byte[] bytes, HttpResponseMessage? answer)
    {
        Bytes = bytes;
        if (answer == null)
            return;
        foreach (HttpHeaders some in new HttpHeaders[] { answer.Headers, answer.Content.Headers })
        {
            foreach (var (name, values) in some.NonValidated)
                headers[name] = values.ToString();
        }

        try
        {
            if (answer.Content.Headers.ContentType?.CharSet is { } name)
                encoding = Encoding.GetEncoding(name.Trim('"'));
        }
        catch (ArgumentException)
        {
            // A name that nobody knows: the text is read as UTF-8, like one without a name.
        }
    }

    /// <summary>The content; empty when it went to a file.</summary>
    public byte[] Bytes { get; }

    /// <summary>The content as text.</summary>
    public string Text => field ??= encoding.GetString(Bytes.AsSpan(Bytes.AsSpan().StartsWith(encoding.Preamble) ? encoding.Preamble.Length : 0));

    /// <summary>A header, whatever the case of its name; null when there is none.</summary>
    public string? Header(string name) => headers.GetValueOrDefault(name);
}
