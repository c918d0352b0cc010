namespace BrennAsset;

/// <summary>Base of the built-in operations. An exception fails the operation; uncaught, it would block all those queued behind it.</summary>
public abstract class PackageOperation : AsyncOperationBase
{
    /// <summary>The error code that is reported when a step throws.</summary>
    private protected virtual GameResSystemCode ExceptionCode => GameResSystemCode.Unknown;

    protected abstract void Begin();

    protected abstract void Step();

    /// <summary>Releases the operation's resources when it succeeds or fails.</summary>
    protected virtual void ReleaseResources() { }

    protected void Succeed() => End(EOperationStatus.Succeed);

    protected void Fail(string error, GameResSystemCode code = GameResSystemCode.Unknown)
    {
        (Error, ErrorCode) = (error, code);
        End(EOperationStatus.Failed);
    }

    internal sealed override void Start() => Run(Begin);

    internal sealed override void Update()
    {
        if (!IsDone)
            Run(Step);
    }

    private void Run(Action step)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            BrennLogger.Exception(e);
            Fail(e.Message, ExceptionCode);
        }
    }

    private void End(EOperationStatus status)
    {
        Status = status;
        ReleaseResources();
    }
}
