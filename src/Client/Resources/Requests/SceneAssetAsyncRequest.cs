namespace varn;

/// <summary>Loads the bundles of a scene asynchronously.</summary>
public class SceneAssetAsyncRequest : SceneAssetRequest
{
    public override void Load()
    {
        bundles.Load(this, isAsync: true);
        loadState = LoadState.Loading;
    }
}
