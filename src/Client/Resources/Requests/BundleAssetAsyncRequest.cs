namespace varn;

/// <summary>An asset or a whole bundle, loaded without holding up the frame.</summary>
public class BundleAssetAsyncRequest : BundleAssetRequest
{
    public override void Load()
    {
        bundles.Load(this, isAsync: true);
        loadState = LoadState.Loading;
    }
}
