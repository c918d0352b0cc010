using System.IO.Compression;
using System.Net;
using System.Net.Http.Headers;
using System.Text;

namespace Plugins.ORVKStageMailSDK;

/// <summary>One blocking HTTP/1.1 request of the mail store, which another thread can abort.</summary>
internal sealed class MailWebRequest(HttpMethod method, string url) : IDisposable
{
    private readonly CancellationTokenSource abort = new();

    /// <summary>The connections of all the store's requests. Each request brings its own timeout.</summary>
    public static System.Net.Http.HttpClient Connections { get; } = new(new SocketsHttpHandler
    {
        PooledConnectionIdleTimeout = TimeSpan.FromSeconds(10),
        // By default an abort in the middle of a body waits two seconds for the rest, and the destroy would wait with it.
        ResponseDrainTimeout = TimeSpan.Zero,
        UseCookies = false,
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
        DefaultRequestHeaders = { { "User-Agent", Engine.Web.WebRequest.UserAgent } },
    };

    public HttpRequestMessage Message { get; } = new(method, url);

    public static MailWebRequest PostJson(string url, string body)
    {
        var request = new MailWebRequest(HttpMethod.Post, url);
        request.Message.Content = new StringContent(body, new MediaTypeHeaderValue("application/json"));
        return request;
    }

    /// <summary>The body as text, gunzipped when the reply says so. Throws for a body that is cut short.</summary>
    public static string ReadText(HttpResponseMessage response)
    {
        bool isGzip = response.Content.Headers.NonValidated.TryGetValues("Content-Encoding", out HeaderStringValues encoding)
            && encoding.ToString().Contains(ConfigManager.sHttpMessageCompressSign_GZIP, StringComparison.OrdinalIgnoreCase);
        Stream body = response.Content.ReadAsStream();
        using var reader = new StreamReader(
            isGzip ? new GZipStream(body, CompressionMode.Decompress) : body, Encoding.UTF8, detectEncodingFromByteOrderMarks: false);
        return reader.ReadToEnd();
    }

    /// <summary>Sends the request and buffers the whole reply. Throws for a status of 400 or above, a timeout and an abort.</summary>
    public HttpResponseMessage GetResponse()
    {
        abort.CancelAfter(ConfigManager.mHttpRequestTimeout);
        HttpResponseMessage response = Connections.Send(Message, abort.Token);
        HttpStatusCode status = response.StatusCode;
        if (status < HttpStatusCode.BadRequest)
            return response;
        response.Dispose();
        throw new HttpRequestException($"The server answered with status {(int)status} ({status}).", inner: null, status);
    }

    public void Abort() => abort.Cancel();

    public void Dispose()
    {
        Message.Dispose();
        abort.Dispose();
    }
}
