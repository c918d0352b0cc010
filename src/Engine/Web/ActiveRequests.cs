using System.Collections.Concurrent;

namespace Engine.Web;

/// <summary>Tracks running requests, so that shutdown can abort them before they write more files.</summary>
internal sealed class ActiveRequests
{
    private static readonly TimeSpan closeTimeout = TimeSpan.FromSeconds(2);

    private readonly ConcurrentDictionary<WebRequest, Task> running = new();

    public void Add(WebRequest request, Task transfer)
    {
        running[request] = transfer;
        transfer.ContinueWith(_ => running.TryRemove(request, out Task? _), TaskContinuationOptions.ExecuteSynchronously);
    }

    /// <summary>Aborts all requests and waits up to two seconds for their cleanup.</summary>
    public void Close()
    {
        foreach (WebRequest request in running.Keys)
            request.Dispose();
        Task.WaitAny([Task.WhenAll(running.Values)], closeTimeout);
    }
}
