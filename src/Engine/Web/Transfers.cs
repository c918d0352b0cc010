using System.Collections.Concurrent;

namespace Engine.Web;

/// <summary>The requests under way. None outlives its world: it might still write its file.</summary>
internal sealed class Transfers
{
    private static readonly TimeSpan longestWait = TimeSpan.FromSeconds(2);

    private readonly ConcurrentDictionary<WebRequest, Task> running = new();

    public void Add(WebRequest request, Task transfer)
    {
        running[request] = transfer;
        transfer.ContinueWith(_ => running.TryRemove(request, out Task? _), TaskContinuationOptions.ExecuteSynchronously);
    }

    /// <summary>Breaks all off, and returns when they have cleared up.</summary>
    public void Close()
    {
        foreach (WebRequest request in running.Keys)
            request.Dispose();
        Task.WaitAny([Task.WhenAll(running.Values)], longestWait);
    }
}
