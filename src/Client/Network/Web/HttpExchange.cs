using System.Net.Http.Headers;
using System.Net.Sockets;

/// <summary>One GET on a worker's own thread. Neither the answer nor more of its body is awaited for longer than ten seconds.</summary>
internal sealed class HttpExchange(string address) : IDisposable
{
    private static readonly HttpClient following = Client(follow: true), staying = Client(follow: false);
    private static readonly TimeSpan timeout = TimeSpan.FromSeconds(10);

    private readonly CancellationTokenSource limit = new(timeout, Clock);
    private HttpResponseMessage? answer;
    private Stream? body;

    /// <summary>By it a silent server is given up.</summary>
    internal static TimeProvider Clock { get; set; } = TimeProvider.System;

    public int Status => (int)answer!.StatusCode;

    /// <summary>The length of the body; 0 when the server doesn't tell it.</summary>
    public long Length => answer!.Content.Headers.ContentLength ?? 0;

    /// <summary>
    /// Waits for the head of the answer. What prevents one, and a status of 400 or more, is a <see cref="TransportException"/>;
    /// an address that is none is a <see cref="FormatException"/>.
    /// </summary>
    /// <param name="offset">The first byte wanted.</param>
    /// <param name="host">Sent in place of the address's own host; redirects are then left alone.</param>
    public void Send(long offset = 0, string? host = null)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, new Uri(address));
        if (offset > 0)
            request.Headers.Range = new RangeHeaderValue(offset, null);
        if (!string.IsNullOrEmpty(host))
            request.Headers.Host = host;
        try
        {
            answer = (string.IsNullOrEmpty(host) ? following : staying).Send(request, HttpCompletionOption.ResponseHeadersRead, limit.Token);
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
            throw new TransportException($"({Status}) {answer.StatusCode}");
        body = answer.Content.ReadAsStream();
    }

    /// <summary>The next bytes of the body; none at its end.</summary>
    public int Read(Memory<byte> into)
    {
        limit.CancelAfter(timeout);
        try
        {
            ValueTask<int> read = body!.ReadAsync(into, limit.Token);
            int count = read.IsCompletedSuccessfully ? read.Result : read.AsTask().GetAwaiter().GetResult();
            StopTimeout();
            return count;
        }
        catch (OperationCanceledException e)
        {
            throw new TransportException("Timeout", e);
        }
    }

    /// <summary>Ends whatever is under way, from any thread.</summary>
    public void Abort() => limit.Cancel();

    public void Dispose()
    {
        answer?.Dispose();
        limit.Dispose();
    }

    // Only waiting for the server counts: between reads a speed-limited worker waits for the next frame.
    private void StopTimeout() => limit.CancelAfter(Timeout.InfiniteTimeSpan);

    private static HttpClient Client(bool follow) => new(new SocketsHttpHandler
    {
        AllowAutoRedirect = follow,
        UseCookies = false,
        PooledConnectionIdleTimeout = TimeSpan.FromSeconds(10),
        ActivityHeadersPropagator = null,
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };
}
