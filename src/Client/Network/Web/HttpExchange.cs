using System.Net.Http.Headers;
using System.Net.Sockets;
using Engine.Web;

/// <summary>One blocking GET for a worker thread. Waiting for the headers and each read time out after ten seconds.</summary>
internal sealed class HttpExchange(string url) : IDisposable
{
    private static readonly HttpClient redirectingClient = CreateClient(followRedirects: true), nonRedirectingClient = CreateClient(followRedirects: false);
    private static readonly TimeSpan timeout = TimeSpan.FromSeconds(10);

    private readonly CancellationTokenSource cancellation = new(timeout, Clock);
    private HttpResponseMessage? response;
    private Stream? body;

    /// <summary>The clock for the timeout; tests replace it.</summary>
    internal static TimeProvider Clock { get; set; } = TimeProvider.System;

    public int Status => (int)response!.StatusCode;

    /// <summary>The Content-Length; 0 when the server sends none.</summary>
    public long Length => response!.Content.Headers.ContentLength ?? 0;

    /// <summary>
    /// Sends the request and waits for the headers. Throws <see cref="TransportException"/> on a network error or a status of 400
    /// or more, and <see cref="FormatException"/> for an invalid URL.
    /// </summary>
    /// <param name="offset">The start of the requested range.</param>
    /// <param name="host">Overrides the Host header and disables redirects.</param>
    public void Send(long offset = 0, string? host = null)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, new Uri(url));
        if (offset > 0)
            request.Headers.Range = new RangeHeaderValue(offset, null);
        if (!string.IsNullOrEmpty(host))
            request.Headers.Host = host;
        try
        {
            HttpClient client = string.IsNullOrEmpty(host) ? redirectingClient : nonRedirectingClient;
            response = client.Send(request, HttpCompletionOption.ResponseHeadersRead, cancellation.Token);
        }
        catch (HttpRequestException e) when (e.HttpRequestError == HttpRequestError.ConnectionError)
        {
            throw new TransportException($"ConnectFailure ({(e.InnerException as SocketException)?.SocketErrorCode})", e);
        }
        catch (HttpRequestException e)
        {
            throw new TransportException(e.HttpRequestError.ToString(), e);
        }
        catch (OperationCanceledException e)
        {
            throw new TransportException("Timeout", e);
        }

        StopTimeout();
        if (Status >= 400)
            throw new TransportException($"({Status}) {response.StatusCode}");
        body = response.Content.ReadAsStream();
    }

    /// <summary>Reads from the body; returns 0 at its end.</summary>
    public int Read(Memory<byte> into)
    {
        cancellation.CancelAfter(timeout);
        try
        {
            ValueTask<int> read = body!.ReadAsync(into, cancellation.Token);
            int count = read.IsCompletedSuccessfully ? read.Result : read.AsTask().GetAwaiter().GetResult();
            StopTimeout();
            return count;
        }
        catch (OperationCanceledException e)
        {
            throw new TransportException("Timeout", e);
        }
    }

    /// <summary>Cancels a blocked send or read from any thread.</summary>
    public void Abort() => cancellation.Cancel();

    public void Dispose()
    {
        response?.Dispose();
        cancellation.Dispose();
    }

    // Only waiting for the server counts: between reads a speed-limited worker waits for the next frame.
    private void StopTimeout() => cancellation.CancelAfter(Timeout.InfiniteTimeSpan);

    private static HttpClient CreateClient(bool followRedirects) => new(new SocketsHttpHandler
    {
        AllowAutoRedirect = followRedirects,
        UseCookies = false,
        PooledConnectionIdleTimeout = TimeSpan.FromSeconds(10),
        ActivityHeadersPropagator = null,
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
        DefaultRequestHeaders = { { "User-Agent", WebRequest.UserAgent } },
    };
}
