using System.Collections;
using Engine.Application;
using Engine.Assets;
using Engine.Graphics;
using Engine.Scene;

namespace varn;

/// <summary>Loads an asset with its bundles, or a whole bundle; synchronously where possible.</summary>
public class BundleAssetRequest : AssetRequest
{
    private const string ShaderVariants = "Assets/svc.shadervariants";

    private protected readonly BundleSet bundles = new();
    private Loading<EngineObject>? request;

    public BundleRequest? bundle => bundles.Main;

    public List<BundleRequest> children => bundles.Children;

    public override float progress
    {
        get
        {
            if (loadState == LoadState.Init)
                return 0;
            if (isDone || bundle == null)
                return 1;
            return request != null ? request.Progress * 0.7f + 0.3f : bundles.Progress * 0.3f;
        }
    }

    internal override bool IsDownloading => base.IsDownloading || bundles.IsDownloading;

    public override void Load()
    {
        bundles.Load(this, isAsync: false);
        if (bundles.IsLoading)
        {
            loadState = LoadState.Loading;
            return;
        }

        if (GetBundleOrFail() is not { } source)
            return;
        End(assetInfo == null ? source : source.Load<EngineObject>(assetInfo.AssetPath));
    }

    public override bool Update()
    {
        if (loadState == LoadState.Init)
            return true;
        if (isDone)
        {
            Complete();
            return false;
        }

        if (request != null)
        {
            if (!request.IsDone)
                return true;
            End(request.Result);
            return false;
        }

        if (!bundles.IsReady(out _))
            return true;
        if (GetBundleOrFail() is not { } source)
            return false;
        if (assetInfo != null)
        {
            request = source.LoadAsync(assetInfo.AssetPath);
            return true;
        }

        End(source);
        return false;
    }

    public override void LoadImmediate() { }

    public override void Unload()
    {
        if (loadState == LoadState.Unload)
            return;
        request?.Dispose();
        request = null;
        asset = null;
        MarkUnloaded();
        bundles.Release();
    }

    /// <summary>A coroutine that loads all assets of the bundle and warms up its shaders.</summary>
    public IEnumerator LoadAllAsync()
    {
        if (bundle?.assetBundle is not { } source || source == null)
            yield break;
        yield return source.LoadAllAsync();
        Loading<EngineObject> variants = source.LoadAsync(ShaderVariants, typeof(ShaderWarmUp));
        yield return variants;
        if (variants.Result is ShaderWarmUp warmUp)
            warmUp.WarmUp();
    }

    /// <summary>Returns the asset's open bundle. If that or a dependency failed to load, fails the request and returns null.</summary>
    private Bundle? GetBundleOrFail()
    {
        bundles.IsReady(out string? reason);
        Bundle? source = bundle?.assetBundle;
        if (reason == null && source == null)
            reason = "bundle.assetBundle == null";
        if (reason == null)
            return source;
        Fail(reason);
        return null;
    }

    private void End(EngineObject? loaded)
    {
        asset = loaded;
        if (asset == null)
            error = "asset == null";
        loadState = LoadState.Loaded;
    }
}
