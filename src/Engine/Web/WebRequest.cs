using System.Collections;
using System.Collections.Concurrent;
using System.IO.Compression;
using System.IO.Pipelines;
using System.Net.Http.Headers;
using System.Text;
using Engine.Application;

namespace Engine.Web;

/// <summary>An HTTP or file request that runs on the thread pool once <see cref="Send"/> is called.</summary>
/// <remarks>Yield it from a coroutine, await its <see cref="Task"/>, poll <see cref="IsDone"/> or block in <see cref="Wait"/>.</remarks>
public sealed class WebRequest : IEnumerator, IDisposable
{
    /// <summary>What the client calls itself in its requests. Many firewalls and services refuse those without a name.</summary>
    public const string UserAgent = "Quon";

    private const int MaxInitialCapacity = 1 << 20;
    private const int MaxTimeoutSeconds = 1_000_000;

    // The temporary files of running requests.
    private static readonly ConcurrentDictionary<string, bool> openParts = new();
    private static readonly HttpClient redirectingClient = Client(follow: true), nonRedirectingClient = Client(follow: false);

    private readonly HttpMethod method;
    private readonly string address;
    private readonly byte[]? body;
    private readonly List<(string Name, string Value)> headers = [];
    private readonly CancellationTokenSource abort = new();
    private readonly ManualResetEventSlim finished = new();
    private readonly TaskCompletionSource completion = new();
    private volatile bool done, sent;

    private WebRequest(HttpMethod method, string address, byte[]? body = null, string? contentType = null)
    {
        ArgumentNullException.ThrowIfNull(address);
        this.method = method;
        this.address = address;
        this.body = body;
        if (contentType != null)
            SetHeader("Content-Type", contentType);
    }

    /// <summary>Creates a GET request for an HTTP(S) URL, a "file://" URL or an absolute path. Redirects are followed.</summary>
    public static WebRequest Get(string address) => new(HttpMethod.Get, address);

    /// <summary>Creates a POST request with a raw body. Redirects are not followed.</summary>
    public static WebRequest Post(string address, byte[] body, string? contentType = null)
    {
        ArgumentNullException.ThrowIfNull(body);
        return new(HttpMethod.Post, address, body, contentType);
    }

    /// <summary>Creates a POST request with a multipart form. Redirects are not followed.</summary>
    public static WebRequest Post(string address, WebForm form)
    {
        ArgumentNullException.ThrowIfNull(form);
        return new(HttpMethod.Post, address, form.Write(), form.ContentType);
    }

    /// <summary>The timeout for the whole request, including the download; 0 means none. Set it before <see cref="Send"/>.</summary>
    public int TimeoutSeconds { get; set; }

    /// <summary>The most bytes that the decompressed body may have; 0 means no limit. A longer one fails the request.</summary>
    public long MaxBytes { get; set; }

    /// <summary>True if the request has failed because of <see cref="MaxBytes"/>, so that a retry is pointless.</summary>
    public bool IsTooLong { get; private set; }

    /// <summary>If set, a successful response is saved to this path instead of memory. The file appears only when it is complete.</summary>
    public string? SaveTo { get; set; }

    /// <summary>True once the request has succeeded or failed. Stays false for an aborted request.</summary>
    public bool IsDone => done;

    /// <summary>Download progress from 0 to 1. Stays 0 until the end if the length is unknown.</summary>
    public float Progress { get; private set; }

    /// <summary>The error message after a network failure, a timeout or an HTTP error status; otherwise empty.</summary>
    public string Error { get; private set; } = "";

    /// <summary>The HTTP status code; 0 until the response headers have arrived.</summary>
    public int Status { get; private set; }

    /// <summary>The response, also for an HTTP error status; null until a complete one has arrived.</summary>
    public WebReply? Reply { get; private set; }

    /// <summary>Completes on the main thread when the request is done; never for an aborted one. It never faults: check <see cref="Error"/>.</summary>
    public Task Task => completion.Task;

    object? IEnumerator.Current => null;

    /// <summary>Adds or replaces a header, which is sent verbatim. Throws <see cref="ArgumentException"/> for invalid characters.</summary>
    public void SetHeader(string name, string value)
    {
        ArgumentException.ThrowIfNullOrEmpty(name);
        ArgumentNullException.ThrowIfNull(value);
        if (name.AsSpan().ContainsAny(" :\r\n\0") || value.AsSpan().ContainsAny("\r\n\0"))
            throw new ArgumentException($"The header \"{name}\" contains a line break or another invalid character.", nameof(name));
        headers.RemoveAll(header => header.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
        headers.Add((name, value));
    }

    /// <summary>
    /// Starts the request and returns it. A second call throws <see cref="InvalidOperationException"/>.
    /// Quitting the client aborts it, unless you <see cref="Wait"/> for it.
    /// </summary>
    public WebRequest Send()
    {
        if (sent)
            throw new InvalidOperationException("The request has already been sent.");
        sent = true;
        Task transfer = Task.Run(Run);
        Module<ActiveRequests>.OrNull?.Add(this, transfer);
        return this;
    }

    /// <summary>Blocks until the request is done; safe on the main thread. Returns false on timeout or if the request was aborted.</summary>
    public bool Wait(float realSeconds)
    {
        finished.Wait(TimeSpan.FromSeconds(Math.Clamp(realSeconds, 0, MaxTimeoutSeconds)));
        return done;
    }

    /// <summary>Aborts the request. Tasks and coroutines that are waiting for it are not resumed.</summary>
    public void Dispose()
    {
        abort.Cancel();
        finished.Set();
    }

    bool IEnumerator.MoveNext() => !completion.Task.IsCompleted;

    void IEnumerator.Reset() => throw new NotSupportedException();

    private static HttpClient Client(bool follow) => new(new SocketsHttpHandler
    {
        AllowAutoRedirect = follow,
        UseCookies = false,
        PooledConnectionIdleTimeout = TimeSpan.FromSeconds(10),
        // Don't add tracing headers.
        ActivityHeadersPropagator = null,
        RequestHeaderEncodingSelector = static (_, _) => Encoding.UTF8,
        ResponseHeaderEncodingSelector = static (_, _) => Encoding.UTF8,
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
        DefaultRequestHeaders = { { "User-Agent", UserAgent } },
    };

    private async Task Run()
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(abort.Token);
        try
        {
            if (TimeoutSeconds > 0)
                limit.CancelAfter(TimeSpan.FromSeconds(Math.Min(TimeoutSeconds, MaxTimeoutSeconds)));
            if (PathOf(address) is { } path)
                await ReadFile(path, limit.Token).ConfigureAwait(false);
            else
                await SendHttp(limit.Token).ConfigureAwait(false);
        }
        catch (OperationCanceledException)
        {
            Error = "Request timeout";
        }
        catch (HttpRequestException e)
        {
            Error = e.HttpRequestError switch
            {
                HttpRequestError.ConnectionError or HttpRequestError.NameResolutionError or HttpRequestError.ProxyTunnelError => "Cannot connect",
                HttpRequestError.SecureConnectionError => $"No secure connection: {e.GetBaseException().Message}",
                _ => $"The transfer was interrupted: {e.GetBaseException().Message}",
            };
        }
        catch (Exception e)
        {
            // Catch everything: the request must complete, or its caller would wait forever.
            Error = e is IOException or InvalidDataException ? $"The transfer was interrupted: {e.Message}" : e.Message;
        }

        if (abort.IsCancellationRequested)
            return;
        Progress = 1;
        done = true;
        finished.Set();
        if (Module<MainQueue>.OrNull is { } queue)
            queue.Post(static completion => ((TaskCompletionSource)completion!).TrySetResult(), completion);
        else
            completion.TrySetResult();
    }

    /// <summary>Returns the path of a file URL or absolute path, without percent-decoding; null for any other URL.</summary>
    private static string? PathOf(string address)
    {
        const string scheme = "file://";
        if (!address.StartsWith(scheme, StringComparison.OrdinalIgnoreCase))
            return Path.IsPathFullyQualified(address) ? address : null;
        string path = address[scheme.Length..];
        // On Windows, "file:///C:/x" has an extra slash before the drive letter.
        return path is ['/', _, ':', ..] && OperatingSystem.IsWindows() ? path[1..] : path;
    }

    private async Task ReadFile(string path, CancellationToken stop)
    {
        if (method != HttpMethod.Get)
            throw new NotSupportedException("File URLs support only GET.");
        if (!File.Exists(path))
        {
            Status = 404;
            Error = "HTTP 404 Not Found";
            return;
        }

        await using FileStream file = new(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete, 1 << 16, useAsync: false);
        Status = 200;
        Reply = new WebReply(await ReadBody(file, file.Length, SaveTo, stop).ConfigureAwait(false), null);
    }

    private async Task SendHttp(CancellationToken stop)
    {
        using var message = new HttpRequestMessage(method, address);
        if (body != null)
            message.Content = new ByteArrayContent(body);
        foreach (var (name, value) in headers)
        {
            if (!message.Headers.TryAddWithoutValidation(name, value) && !name.Equals("Content-Length", StringComparison.OrdinalIgnoreCase))
                (message.Content ??= new ByteArrayContent([])).Headers.TryAddWithoutValidation(name, value);
        }

        HttpClient client = method == HttpMethod.Get ? redirectingClient : nonRedirectingClient;
        using HttpResponseMessage response = await client.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, stop).ConfigureAwait(false);
        Status = (int)response.StatusCode;
        // A redirect that reaches this point wasn't followed: it loops, or downgrades from HTTPS to HTTP.
        bool isUnfollowedRedirect = client == redirectingClient && response.Headers.Location != null && Status is 301 or 302 or 303 or 307 or 308;
        bool succeeded = Status < 400 && !isUnfollowedRedirect;
        HttpContentHeaders contentHeaders = response.Content.Headers;
        Stream stream = await response.Content.ReadAsStreamAsync(stop).ConfigureAwait(false);
        long length = contentHeaders.ContentLength ?? 0;
        if (contentHeaders.ContentEncoding.Any(static coding => coding is "gzip" or "x-gzip"))
        {
            bool endsOnClose = contentHeaders.ContentLength == null && response.Headers.TransferEncodingChunked != true && Status is not (204 or 304);
            if (succeeded && endsOnClose)
                stream = await RequireData(stream, stop).ConfigureAwait(false);
            stream = new GZipStream(stream, CompressionMode.Decompress);
            length = 0;
        }

        await using (stream.ConfigureAwait(false))
            Reply = new WebReply(await ReadBody(stream, length, succeeded ? SaveTo : null, stop).ConfigureAwait(false), response);
        if (!succeeded)
            Error = $"HTTP {Status} {response.ReasonPhrase}".TrimEnd();
    }

    /// <summary>Throws when the connection closed right after the headers; GZipStream would accept that as an empty body.</summary>
    private static async Task<Stream> RequireData(Stream from, CancellationToken stop)
    {
        PipeReader reader = PipeReader.Create(from);
        ReadResult first = await reader.ReadAsync(stop).ConfigureAwait(false);
        if (first.Buffer.IsEmpty)
            throw new InvalidDataException("The gzip body is missing.");
        reader.AdvanceTo(first.Buffer.Start);
        return reader.AsStream();
    }

    /// <summary>Reads the whole body into memory, or into a temporary file that is renamed when complete.</summary>
    private async Task<byte[]> ReadBody(Stream from, long length, string? saveTo, CancellationToken stop)
    {
        if (saveTo == null)
        {
            // The length is only what the server claims.
            using var memory = new MemoryStream((int)Math.Min(length, MaxInitialCapacity));
            await Copy(from, memory, length, stop).ConfigureAwait(false);
            return memory.Length == memory.Capacity ? memory.GetBuffer() : memory.ToArray();
        }

        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(saveTo))!);
        string tempPath = ReservePart(saveTo);
        try
        {
            await using (FileStream file = File.Create(tempPath))
                await Copy(from, file, length, stop).ConfigureAwait(false);
            File.Move(tempPath, saveTo, overwrite: true);
            return [];
        }
        catch
        {
            File.Delete(tempPath);
            throw;
        }
        finally
        {
            openParts.TryRemove(tempPath, out _);
        }
    }

    /// <summary>Picks a temporary file that no running request has. The name is fixed, so that the next request overwrites what a killed process left.</summary>
    private static string ReservePart(string saveTo)
    {
        string path = saveTo + ".part";
        for (int number = 2; !openParts.TryAdd(path, true); number++)
            path = $"{saveTo}.{number}.part";
        return path;
    }

    private async Task Copy(Stream from, Stream to, long length, CancellationToken stop)
    {
        ThrowIfTooLong(length);
        byte[] buffer = new byte[1 << 16];
        long received = 0;
        while (await from.ReadAsync(buffer, stop).ConfigureAwait(false) is > 0 and var count)
        {
            received += count;
            ThrowIfTooLong(received);
            await to.WriteAsync(buffer.AsMemory(0, count), stop).ConfigureAwait(false);
            if (length > 0)
                Progress = Math.Min(1, (float)received / length);
        }
    }

    private void ThrowIfTooLong(long length)
    {
        if (MaxBytes == 0 || length <= MaxBytes)
            return;
        IsTooLong = true;
        throw new InvalidDataException($"The body is longer than {MaxBytes} bytes.");
    }
}
