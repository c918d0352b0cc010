namespace varn;

/// <summary>The bundles that a scene needs, opened without holding up the frame.</summary>
public class SceneAssetAsyncRequest : SceneAssetRequest
{
    public override void Load()
    {
        bundles.Load(this, isAsync: true);
        loadState = LoadState.Loading;
    }
}
