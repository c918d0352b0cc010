namespace varn;

/// <summary>A bundle that is opened on another thread.</summary>
public class BundleAsyncRequest : BundleRequest
{
    public BundleAsyncRequest() => IsAsync = true;

    public override float progress => loadState == LoadState.Init ? 0 : isDone ? 1 : _request?.Progress ?? 1;

    public override void Load()
    {
        if (_request == null)
            StartOpening();
    }
}
