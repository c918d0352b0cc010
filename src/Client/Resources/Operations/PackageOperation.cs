namespace BrennAsset;

/// <summary>Base of the built-in operations. The runner catches nothing, and one that throws would hold up all behind it: here an error ends the operation.</summary>
public abstract class PackageOperation : AsyncOperationBase
{
    /// <summary>What an error that was thrown means.</summary>
    private protected virtual GameResSystemCode ThrownCode => GameResSystemCode.Unknown;

    protected abstract void Begin();

    protected abstract void Step();

    /// <summary>What must not outlive the operation.</summary>
    protected virtual void GiveBack() { }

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
            Fail(e.Message, ThrownCode);
        }
    }

    private void End(EOperationStatus status)
    {
        Status = status;
        GiveBack();
    }
}
