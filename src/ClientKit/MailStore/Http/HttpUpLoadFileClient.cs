using System.Collections.Specialized;
using System.Text;

namespace Plugins.ORVKStageMailSDK;

/// <summary>Builds a multipart/form-data body and posts it. One builder serves one upload.</summary>
public sealed class HttpUpLoadFileClient
{
    private static readonly TimeSpan timeout = TimeSpan.FromSeconds(100);

    private readonly List<byte[]> blocks = [];
    private string boundary = "";
    private NameValueCollection? query;

    /// <summary>Call before the first part is added.</summary>
    public void SetBoundary(string sStr) => boundary = sStr;

    /// <summary>Unless there are none, these pairs replace the query of the upload URL.</summary>
    public void SetQuerystring(NameValueCollection? queryString) => query = queryString;

    /// <summary>Adds a text field.</summary>
    public void SetFieldValue(string fieldName, string fieldValue) => blocks.Add(Encoding.UTF8.GetBytes($"{PartHead(fieldName)}\r\n\r\n{fieldValue}\r\n"));

    /// <summary>Adds a file. The bytes are copied.</summary>
    public void SetFieldValue(string fieldName, string filename, string contentType, byte[] fileBytes)
    {
        string head = $"{PartHead(fieldName)}; filename={Quoted(filename)}\r\nContent-Type: {contentType}\r\n\r\n";
        blocks.Add([.. Encoding.UTF8.GetBytes(head), .. fileBytes, .. "\r\n"u8]);
    }

    /// <summary>Posts the parts and blocks until the reply is read; call it from a worker thread.</summary>
    /// <returns>False for an error status; <paramref name="responseText"/> holds the reply's body either way.</returns>
    /// <exception cref="HttpRequestException">The server could not be reached, or the reply was cut short.</exception>
    /// <exception cref="OperationCanceledException">The upload took longer than 100 seconds.</exception>
    public bool Upload(string requestUrl, out string responseText)
    {
        using var request = new HttpRequestMessage(HttpMethod.Post, WithQuery(requestUrl)) { Content = new ByteArrayContent(MergeContent()) };
        request.Content.Headers.TryAddWithoutValidation("Content-Type", "multipart/form-data; boundary=" + boundary);
        using var limit = new CancellationTokenSource(timeout);
        using HttpResponseMessage response = MailWebRequest.Connections.Send(request, limit.Token);
        responseText = MailWebRequest.ReadText(response);
        return response.IsSuccessStatusCode;
    }

    // Escaped as browsers do, so that a name cannot end its quotes or forge a header.
    private static string Quoted(string name) => $"\"{name.Replace("\"", "%22").Replace("\r", "%0D").Replace("\n", "%0A")}\"";

    private string PartHead(string fieldName) => $"--{boundary}\r\nContent-Disposition: form-data; name={Quoted(fieldName)}";

    private Uri WithQuery(string url)
    {
        if (query is not { Count: > 0 })
            return new Uri(url);
        IEnumerable<string> pairs =
            from name in query.AllKeys
            from value in query.GetValues(name) ?? [""]
            select $"{Uri.EscapeDataString(name ?? "")}={Uri.EscapeDataString(value)}";
        return new UriBuilder(url) { Query = string.Join('&', pairs) }.Uri;
    }

    private byte[] MergeContent()
    {
        blocks.Add(Encoding.UTF8.GetBytes($"--{boundary}--\r\n"));
        var body = new byte[blocks.Sum(block => block.Length)];
        int offset = 0;
        foreach (byte[] block in blocks)
        {
            block.CopyTo(body, offset);
            offset += block.Length;
        }

        return body;
    }
}
