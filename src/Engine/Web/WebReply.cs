using System.Net.Http.Headers;
using System.Text;

namespace Engine.Web;

/// <summary>The body and headers of a response.</summary>
public sealed class WebReply
{
    private readonly Dictionary<string, string> headers = new(StringComparer.OrdinalIgnoreCase);
    private readonly Encoding encoding = Encoding.UTF8;

    internal WebReply(byte[] bytes, HttpResponseMessage? response)
    {
        Bytes = bytes;
        if (response == null)
            return;
        foreach (HttpHeaders group in new HttpHeaders[] { response.Headers, response.Content.Headers })
        {
            foreach (var (name, values) in group.NonValidated)
                headers[name] = values.ToString();
        }

        try
        {
            if (response.Content.Headers.ContentType?.CharSet?.Trim('"') is { } name)
                encoding = CodePagesEncodingProvider.Instance.GetEncoding(name) ?? Encoding.GetEncoding(name);
        }
        catch (Exception e) when (e is ArgumentException or NotSupportedException)
        {
            // Unknown or disabled charset: fall back to UTF-8.
        }
    }

    /// <summary>The response body; empty if it was saved to a file.</summary>
    public byte[] Bytes { get; }

    /// <summary>The body decoded with the response's charset (UTF-8 by default), without a byte order mark.</summary>
    public string Text => field ??= encoding.GetString(Bytes.AsSpan(Bytes.AsSpan().StartsWith(encoding.Preamble) ? encoding.Preamble.Length : 0));

    /// <summary>Returns a response header by case-insensitive name, or null if it is absent.</summary>
    public string? Header(string name) => headers.GetValueOrDefault(name);
}
