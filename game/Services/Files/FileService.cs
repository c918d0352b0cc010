using System.Collections.Concurrent;
using Microsoft.Net.Http.Headers;

namespace Services.Files;

/// <summary>Serves files from memory or a folder, with support for resuming through a Range header.</summary>
public sealed class FileService : IService
{
    private const int BlockSize = 1 << 16;

    public Traffic Traffic { get; } = new();

    /// <summary>In-memory files, keyed by their path relative to "/files/".</summary>
    public ConcurrentDictionary<string, byte[]> Files { get; } = new();

    /// <summary>The folder to search when a path is not in <see cref="Files"/>.</summary>
    public string? Folder { get; set; }

    /// <summary>Called with the path of each request; returns the fault to inject, or null for a normal response.</summary>
    public Func<string, FileFault?>? Fault { get; set; }

    public static string PathOf(string file) => "/files/" + file;

    public void Map(IEndpointRouteBuilder routes) => Traffic.Watch(routes).MapGet(PathOf("{**path}"), (string path, HttpContext context) =>
        Deliver(path, context));

    private async Task Deliver(string path, HttpContext context)
    {
        FileFault fault = Fault?.Invoke(path) ?? new();
        HttpResponse response = context.Response;
        using Stream? file = fault.Status == null ? Open(path) : null;
        if (file == null)
        {
            response.StatusCode = fault.Status ?? StatusCodes.Status404NotFound;
            return;
        }

        long length = file.Length - fault.Missing, start = 0;
        if (!fault.NoRanges && context.Request.GetTypedHeaders().Range?.Ranges.SingleOrDefault() is { From: { } from })
        {
            if (from >= length)
            {
                response.StatusCode = StatusCodes.Status416RangeNotSatisfiable;
                return;
            }

            start = from;
            response.StatusCode = StatusCodes.Status206PartialContent;
            response.Headers.ContentRange = new ContentRangeHeaderValue(from, length - 1, length).ToString();
        }

        if (!fault.NoLength)
            response.ContentLength = length - start;
        file.Position = start;
        await Send(file, length - start, fault, context);
    }

    private static async Task Send(Stream file, long length, FileFault fault, HttpContext context)
    {
        long end = Math.Min(length, fault.CutAfter ?? fault.StallAfter ?? length);
        byte[] block = new byte[BlockSize];
        for (long sent = 0; sent < end;)
        {
            int count = await file.ReadAsync(block.AsMemory(0, (int)Math.Min(BlockSize, end - sent)), context.RequestAborted);
            if (sent == 0 && fault.Damaged)
                block[0] ^= 0xFF;
            await context.Response.Body.WriteAsync(block.AsMemory(0, count), context.RequestAborted);
            sent += count;
        }

        // With a Content-Length, a cut needs no abort: the server closes the connection when the response ends early.
        if (fault.StallAfter == null && (fault.CutAfter == null || !fault.NoLength))
            return;
        await context.Response.Body.FlushAsync(context.RequestAborted);
        if (fault.StallAfter != null)
            await Task.Delay(Timeout.Infinite, context.RequestAborted).ContinueWith(static _ => { }, TaskScheduler.Default);
        context.Abort();
    }

    private Stream? Open(string path)
    {
        if (Files.TryGetValue(path, out byte[]? bytes))
            return new MemoryStream(bytes);
        if (Folder == null)
            return null;
        string root = Path.GetFullPath(Folder) + Path.DirectorySeparatorChar, fullPath = Path.GetFullPath(path, root);
        return fullPath.StartsWith(root, StringComparison.Ordinal) && File.Exists(fullPath) ? File.OpenRead(fullPath) : null;
    }
}
