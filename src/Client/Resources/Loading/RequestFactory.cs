using BrennAsset;
using Engine.Application;

namespace varn;

/// <summary>Creates the request class that fits a bundle's load mode.</summary>
internal static class RequestFactory
{
    public static AssetRequest ForAsset(BundleInfo bundleInfo, bool isAsync) => bundleInfo.LoadMode switch
    {
        BundleInfo.ELoadMode.LoadFromEditor => new AssetRequest(),
        BundleInfo.ELoadMode.LoadFromRemote or BundleInfo.ELoadMode.LoadFromWebGL => new BundleAssetAsyncRequest(),
        _ => isAsync ? new BundleAssetAsyncRequest() : new BundleAssetRequest(),
    };

    public static RawFileRequest ForRawFile(string path, BundleInfo bundleInfo, bool isAsync)
    {
        switch (bundleInfo.LoadMode)
        {
            case BundleInfo.ELoadMode.LoadFromWebGL when isAsync:
                return new RawFileWebGLRequest(isAsync);
            case BundleInfo.ELoadMode.LoadFromWebGL:
                const string notAllowed = "CreateFileRequest,RawFilePackRequest not allow in webgl mode";
                Log.Warning(notAllowed);
                throw new NotSupportedException(notAllowed);
            case BundleInfo.ELoadMode.LoadFromEditor:
                return new RawFileEditorRequest(isAsync);
            case BundleInfo.ELoadMode.LoadFromRemote:
                Log.Warning($"有些二进制数据同步使用，这种情况边玩边下可能有风险，{path}");
                break;
        }

        return new RawFilePackRequest(isAsync);
    }

    /// <summary>Creates a bundle request; null for a load mode without bundles.</summary>
    public static BundleRequest? ForBundle(BundleInfo bundleInfo, bool isAsync)
    {
        PackageBundle bundle = bundleInfo.Bundle;
        switch (bundleInfo.LoadMode)
        {
            case BundleInfo.ELoadMode.LoadFromStreaming:
            case BundleInfo.ELoadMode.LoadFromCache:
                BundleRequest request = isAsync ? new BundleAsyncRequest() : new BundleRequest();
                request.url = bundle.BundleName;
                request.FileLoadPath = bundleInfo.LoadMode == BundleInfo.ELoadMode.LoadFromCache ? bundle.CachedDataFilePath : bundle.StreamingFilePath;
                return request;
            case BundleInfo.ELoadMode.LoadFromRemote:
                Log.Warning("====>>> Remote Get Bundle "
                    + (bundleInfo.RemoteMainURLs is { Length: > 0 } urls ? string.Join(",", urls) : bundleInfo.RemoteMainURL));
                return new BundleRemoteRequest { url = bundleInfo.RemoteMainURL, urls = bundleInfo.RemoteMainURLs, FileLoadPath = bundle.CachedDataFilePath };
            case BundleInfo.ELoadMode.LoadFromWebGL:
                return new WebBundleRequest { url = bundle.StreamingFilePath };
            default:
                return null;
        }
    }
}
