namespace varn;

/// <summary>Loads an asset or a whole bundle asynchronously.</summary>
public class BundleAssetAsyncRequest : BundleAssetRequest
{
    public override void Load()
    {
        bundles.Load(this, isAsync: true);
        loadState = LoadState.Loading;
    }
}
