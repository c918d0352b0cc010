namespace Plugins.ORVKStageMailSDK;

/// <summary>
/// One call of a store operation on its way through the worker pools. Each step returns the operation's result, or what
/// <see cref="Send"/> or <see cref="FetchContents"/> returned. The result is posted to the callback even if a step throws,
/// so the in-flight mark is always released.
/// </summary>
internal sealed class StoreOperation(StoreRun run, string failureLabel, SendOrPostCallback callback)
{
    private static readonly object continues = new();

    public StoreRun Run => run;

    public bool IsOver => run.IsOver;

    public MailDBManager Database => run.Database;

    /// <summary>What the callback gets if a step throws.</summary>
    public object? ResultSoFar { get; set; }

    /// <summary>A task for a worker pool. It never throws, as that would end its worker.</summary>
    public WaitCallback Step(Func<object?, object?> step) => state =>
    {
        object? result;
        try
        {
            result = step(state);
        }
        catch (Exception e)
        {
            StoreLog.Error(failureLabel + e);
            result = ResultSoFar;
        }

        if (result != continues)
            run.Post(callback, result);
    };

    /// <summary>Sends a command from the web pool. The reply step gets null when there is no readable reply.</summary>
    public object Send<T>(Dictionary<string, object?> request, int times, Func<T?, object?> replyStep) where T : class
    {
        WaitCallback next = Step(reply => replyStep(reply as T));
        run.Http.HandleWebCall<T>(next, request, times, next);
        return continues;
    }

    /// <summary>Fetches contents on the web pool. The content step gets null when the fetch threw.</summary>
    public object FetchContents(List<string> contentIds, Func<MailResultContent?, object?> contentStep)
    {
        WaitCallback next = Step(reply => contentStep(reply as MailResultContent));
        run.Http.getMailsContentAsync(next, contentIds, next);
        return continues;
    }
}
