namespace varn;

/// <summary>Opens a bundle on a worker thread.</summary>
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
