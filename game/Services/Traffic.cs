using System.Collections.Concurrent;

namespace Services;

/// <summary>Records the requests to a service and injects faults into its responses.</summary>
public sealed class Traffic
{
    private const int MaxRecorded = 1000;

    private readonly ConcurrentQueue<Call> calls = new();
    private volatile TaskCompletionSource? hold;
    private volatile bool holdsReplies;

    /// <summary>The most recent requests, oldest first.</summary>
    public IReadOnlyList<Call> Calls => [.. calls];

    /// <summary>Fault: every response has this HTTP status and no body.</summary>
    public int? Status { get; set; }

    /// <summary>Fault: every response has this body.</summary>
    public string? Answer { get; set; }

    /// <summary>Fault: aborts the connection instead of responding.</summary>
    public bool Cut { get; set; }

    /// <summary>Delays every response, to simulate a real network.</summary>
    public TimeSpan Latency { get; set; }

    /// <summary>Fault: holds all responses until <see cref="Release"/>.</summary>
    /// <param name="afterwards">Handles each request at once and holds only its response, which is outdated when it arrives.</param>
    public void Hold(bool afterwards = false)
    {
        holdsReplies = afterwards;
        hold = new(TaskCreationOptions.RunContinuationsAsynchronously);
    }

    public void Release()
    {
        TaskCompletionSource? held = hold;
        hold = null;
        held?.SetResult();
    }

    /// <summary>Removes the faults and releases all held responses.</summary>
    public void ClearFaults()
    {
        Release();
        (Status, Answer, Cut) = (null, null, false);
    }

    /// <summary>Returns a route group whose requests are recorded and subject to the faults.</summary>
    public IEndpointRouteBuilder Watch(IEndpointRouteBuilder routes)
    {
        RouteGroupBuilder watched = routes.MapGroup("");
        watched.AddEndpointFilter((context, next) => Serve(context.HttpContext, () => next(context)));
        return watched;
    }

    /// <summary>Records a call and applies the faults; without a fault, <paramref name="respond"/> gives the result.</summary>
    internal async ValueTask<object?> Serve(HttpContext context, Func<ValueTask<object?>> respond)
    {
        HttpRequest request = context.Request;
        request.EnableBuffering();
        using var reader = new StreamReader(request.Body, leaveOpen: true);
        Record(new Call(request.Path, request.Query, new HeaderDictionary(request.Headers.ToDictionary()), await reader.ReadToEndAsync()));
        request.Body.Position = 0;
        bool holdsReply = holdsReplies;
        Task held = hold?.Task ?? Task.CompletedTask;
        if (!holdsReply)
            await held.WaitAsync(context.RequestAborted);
        await Task.Delay(Latency, context.RequestAborted);
        if (Cut)
        {
            context.Abort();
            return Results.Empty;
        }

        if (Status is { } status)
            return Results.StatusCode(status);
        object? response = Answer is { } answer ? Results.Text(answer) : await respond();
        if (holdsReply)
            await held.WaitAsync(context.RequestAborted);
        return response;
    }

    private void Record(Call call)
    {
        calls.Enqueue(call);
        if (calls.Count > MaxRecorded)
            calls.TryDequeue(out _);
    }
}

/// <summary>A recorded HTTP request.</summary>
public sealed record Call(string Path, IQueryCollection Query, IHeaderDictionary Headers, string Body);
