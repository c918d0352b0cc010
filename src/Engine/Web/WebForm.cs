using System.Text;

namespace Engine.Web;

/// <summary>A multipart/form-data request body. Fields are sent in the order in which they were added.</summary>
public sealed class WebForm
{
    private readonly string boundary = "----" + Guid.NewGuid().ToString("N");
    private readonly MemoryStream parts = new();

    internal string ContentType => "multipart/form-data; boundary=" + boundary;

    /// <summary>Adds a text field; null is sent as an empty string.</summary>
    public void Add(string name, string value)
    {
        ArgumentNullException.ThrowIfNull(name);
        Add($"name=\"{Quoted(name)}\"", Encoding.UTF8.GetBytes(value ?? ""));
    }

    /// <summary>Adds a file field. Throws <see cref="ArgumentException"/> if the content type contains a line break.</summary>
    public void Add(string name, byte[] content, string fileName, string contentType)
    {
        ArgumentNullException.ThrowIfNull(name);
        ArgumentNullException.ThrowIfNull(content);
        ArgumentNullException.ThrowIfNull(fileName);
        ArgumentNullException.ThrowIfNull(contentType);
        if (contentType.AsSpan().ContainsAny('\r', '\n'))
            throw new ArgumentException("A content type must not contain line breaks.", nameof(contentType));
        Add($"name=\"{Quoted(name)}\"; filename=\"{Quoted(fileName)}\"\r\nContent-Type: {contentType}", content);
    }

    internal byte[] Write() => [.. parts.ToArray(), .. Encoding.ASCII.GetBytes($"--{boundary}--\r\n")];

    private void Add(string head, byte[] content)
    {
        parts.Write(Encoding.UTF8.GetBytes($"--{boundary}\r\nContent-Disposition: form-data; {head}\r\n\r\n"));
        parts.Write(content);
        parts.Write("\r\n"u8);
    }

    /// <summary>Percent-encodes quotes and line breaks in a name, as browsers do.</summary>
    private static string Quoted(string name) => name.Replace("\"", "%22").Replace("\r", "%0D").Replace("\n", "%0A");
}
