using Engine.Application;
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.MiniRunTime;

/// <summary>
/// The live client's state from one <c>InitController</c> to the destroy that follows. Tasks, callbacks and the link's receiver keep the run that
/// created them, so that a late reply or push for one player can't reach the next player's observer or marks. Thread-safe.
/// </summary>
internal sealed class MailRun(ORVKMailNotificationObserverWrapper? observer)
{
    private readonly HashSet<EnumWCBFlag> inFlight = [];
    private readonly CancellationTokenSource ended = new();
    private volatile bool hasStarted;

    public ORVKMailNotificationObserverWrapper? Observer => observer;

    public bool IsOver => ended.IsCancellationRequested;

    public CancellationToken Ended => ended.Token;

    public bool AcceptsCommands => hasStarted && !IsOver;

    public void FinishStartUp() => hasStarted = true;

    // Asynchronous, so that a waiting task resumes in a later frame rather than in the middle of the destroy or of the app's shutdown.
    public void End() => ended.CancelAsync().Forget();

    /// <summary>Returns false if the command is already in flight.</summary>
    public bool TryMark(EnumWCBFlag command)
    {
        lock (inFlight)
            return inFlight.Add(command);
    }

    public void ClearMark(EnumWCBFlag command)
    {
        lock (inFlight)
            inFlight.Remove(command);
    }
}
