using System.Collections;
using System.IO.Compression;
using System.Net.Http.Headers;
using System.Text;
using Engine.Application;

namespace Engine.Web;

/// <summary>A request to a web or file address. It runs on its own; routines can yield it, tasks await it, and the main thread may wait for it.</summary>
public sealed class WebRequest : IEnumerator, IDisposable
{
    private static readonly HttpClient following = Client(follow: true), staying = Client(follow: false);

    private readonly HttpMethod method;
    private readonly string address;
    private readonly byte[]? body;
    private readonly List<(string Name, string Value)> headers = [];
    private readonly CancellationTokenSource abort = new();
    private readonly ManualResetEventSlim over = new();
    private readonly TaskCompletionSource told = new();
    private volatile bool done, sent;

    private WebRequest(HttpMethod method, string address, byte[]? body = null, string? contentType = null)
    {
        ArgumentNullException.ThrowIfNull(address);
        (this.method, this.address, this.body) = (method, address, body);
        if (contentType != null)
            SetHeader("Content-Type", contentType);
    }

    /// <summary>Asks for what stands at an address: of the web, "file://" + path, or an absolute path.</summary>
    public static WebRequest Get(string address) => new(HttpMethod.Get, address);

    /// <summary>Sends bytes.</summary>
    public static WebRequest Post(string address, byte[] body, string? contentType = null)
    {
        ArgumentNullException.ThrowIfNull(body);
        return new(HttpMethod.Post, address, body, contentType);
    }

    /// <summary>Sends a form.</summary>
    public static WebRequest Post(string address, WebForm form)
    {
        ArgumentNullException.ThrowIfNull(form);
        return new(HttpMethod.Post, address, form.Write(), form.ContentType);
    }

    /// <summary>How long the whole request may take; 0 is for ever.</summary>
    public int TimeoutSeconds { get; set; }

    /// <summary>The file that the reply goes to, complete or not at all.</summary>
    public string? SaveTo { get; set; }

    /// <summary>Whether it is over, well or not.</summary>
    public bool IsDone => done;

    /// <summary>How far it is, from 0 to 1.</summary>
    public float Progress { get; private set; }

    /// <summary>Why it failed, else empty.</summary>
    public string Error { get; private set; } = "";

    /// <summary>The status of the reply; 0 before there is one.</summary>
    public int Status { get; private set; }

    /// <summary>The reply; null when no whole one came.</summary>
    public WebReply? Reply { get; private set; }

    /// <summary>Ends with the request and never fails: look at <see cref="Error"/>.</summary>
    public Task Task => told.Task;

    object? IEnumerator.Current => null;

    /// <summary>Adds a header, or replaces the one of that name. It is sent exactly as written.</summary>
    public void SetHeader(string name, string value)
    {
        ArgumentException.ThrowIfNullOrEmpty(name);
        ArgumentNullException.ThrowIfNull(value);
        if (name.AsSpan().ContainsAny(" :\r\n\0") || value.AsSpan().ContainsAny("\r\n\0"))
            throw new ArgumentException($"The header \"{name}\" holds a line break or another character that would end it.", nameof(name));
        headers.RemoveAll(header => header.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
        headers.Add((name, value));
    }

    /// <summary>Sends it off.</summary>
    public WebRequest Send()
    {
        if (sent)
            throw new InvalidOperationException("A request is sent once.");
        sent = true;
        Task transfer = Task.Run(Run);
        Module<Transfers>.OrNull?.Add(this, transfer);
        return this;
    }

    /// <summary>Blocks until it is over, for at most so many seconds of the machine's clock; false when they were too few.</summary>
    public bool Wait(float realSeconds)
    {
        over.Wait(TimeSpan.FromSeconds(Math.Clamp(realSeconds, 0, 1_000_000)));
        return done;
    }

    /// <summary>Breaks it off and tells nobody.</summary>
    public void Dispose()
    {
        abort.Cancel();
        over.Set();
    }

    bool IEnumerator.MoveNext() => !told.Task.IsCompleted;

    void IEnumerator.Reset() => throw new NotSupportedException();

    private static HttpClient Client(bool follow) => new(new SocketsHttpHandler
    {
        AllowAutoRedirect = follow,
        UseCookies = false,
        PooledConnectionIdleTimeout = TimeSpan.FromSeconds(10),
        // Nothing but the given headers goes out.
        ActivityHeadersPropagator = null,
        RequestHeaderEncodingSelector = static (_, _) => Encoding.UTF8,
        ResponseHeaderEncodingSelector = static (_, _) => Encoding.UTF8,
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    private async Task Run()
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(abort.Token);
        if (TimeoutSeconds > 0)
            limit.CancelAfter(TimeSpan.FromSeconds(TimeoutSeconds));
        try
        {
            if (PathOf(address) is { } path)
                await ReadFile(path, limit.Token).ConfigureAwait(false);
            else
                await Ask(limit.Token).ConfigureAwait(false);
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
                _ => $"The transfer broke off: {e.GetBaseException().Message}",
            };
        }
        catch (Exception e)
        {
            // Whatever it is: who waits must not wait for ever.
            Error = e is IOException or InvalidDataException ? $"The transfer broke off: {e.Message}" : e.Message;
        }

        if (abort.IsCancellationRequested)
            return;
        Progress = 1;
        done = true;
        over.Set();
        if (Module<MainQueue>.OrNull is { } queue)
            queue.Post(static told => ((TaskCompletionSource)told!).TrySetResult(), told);
        else
            told.TrySetResult();
    }

    /// <summary>The path of a file address, letter for letter; null for a web address.</summary>
    private static string? PathOf(string address)
    {
        const string scheme = "file://";
        if (!address.StartsWith(scheme, StringComparison.OrdinalIgnoreCase))
            return Path.IsPathFullyQualified(address) ? address : null;
        string path = address[scheme.Length..];
        // "file:///C:/x" has a slash more than the path.
        return path is ['/', _, ':', ..] && OperatingSystem.IsWindows() ? path[1..] : path;
    }

    private async Task ReadFile(string path, CancellationToken stop)
    {
        if (method != HttpMethod.Get)
            throw new NotSupportedException("Nothing can be sent to a file address.");
        if (!File.Exists(path))
        {
            Status = 404;
            Error = "HTTP 404 Not Found";
            return;
        }

        await using FileStream file = new(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete, 1 << 16, useAsync: false);
        Status = 200;
        Reply = new WebReply(await Take(file, file.Length, SaveTo, stop).ConfigureAwait(false), null);
    }

    private async Task Ask(CancellationToken stop)
    {
        using var message = new HttpRequestMessage(method, address);
        if (body != null)
            message.Content = new ByteArrayContent(body);
        foreach (var (name, value) in headers)
        {
            if (!message.Headers.TryAddWithoutValidation(name, value) && !name.Equals("Content-Length", StringComparison.OrdinalIgnoreCase))
                (message.Content ??= new ByteArrayContent([])).Headers.TryAddWithoutValidation(name, value);
        }

        HttpClient client = method == HttpMethod.Get ? following : staying;
        using HttpResponseMessage answer = await client.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, stop).ConfigureAwait(false);
        Status = (int)answer.StatusCode;
        // A redirect that still stands can't be followed: it leads back, or from a secure address to an open one.
        bool isLost = client == following && answer.Headers.Location != null && Status is 301 or 302 or 303 or 307 or 308;
        bool succeeded = Status < 400 && !isLost;
        HttpContentHeaders about = answer.Content.Headers;
        Stream stream = await answer.Content.ReadAsStreamAsync(stop).ConfigureAwait(false);
        long length = about.ContentLength ?? 0;
        if (about.ContentEncoding.Any(static coding => coding is "gzip" or "x-gzip"))
            (stream, length) = (new GZipStream(stream, CompressionMode.Decompress), 0);
        await using (stream.ConfigureAwait(false))
            Reply = new WebReply(await Take(stream, length, succeeded ? SaveTo : null, stop).ConfigureAwait(false), answer);
        if (!succeeded)
            Error = $"HTTP {Status} {answer.ReasonPhrase}".TrimEnd();
    }

    /// <summary>Takes the whole content: as bytes, or into a file that shows only when it is complete.</summary>
    private async Task<byte[]> Take(Stream from, long length, string? saveTo, CancellationToken stop)
    {
        if (saveTo == null)
        {
            using var memory = new MemoryStream((int)Math.Min(length, 1 << 26));
            await Copy(from, memory, length, stop).ConfigureAwait(false);
            return memory.Length == memory.Capacity ? memory.GetBuffer() : memory.ToArray();
        }

        string beside = $"{saveTo}.{Guid.NewGuid():N}.part";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(saveTo))!);
            await using (FileStream file = File.Create(beside))
                await Copy(from, file, length, stop).ConfigureAwait(false);
            File.Move(beside, saveTo, overwrite: true);
            return [];
        }
        catch
        {
            File.Delete(beside);
            throw;
        }
    }

    private async Task Copy(Stream from, Stream to, long length, CancellationToken stop)
    {
        byte[] buffer = new byte[1 << 16];
        long taken = 0;
        while (await from.ReadAsync(buffer, stop).ConfigureAwait(false) is > 0 and var count)
        {
            await to.WriteAsync(buffer.AsMemory(0, count), stop).ConfigureAwait(false);
            taken += count;
            if (length > 0)
                Progress = Math.Min(1, (float)taken / length);
        }
    }
}
