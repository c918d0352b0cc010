using BrennAsset;

namespace varn;

/// <summary>The bundles that an asset or a scene needs: the one that holds it and those on which it depends.</summary>
internal sealed class BundleSet
{
    public BundleRequest? Main { get; private set; }

    public List<BundleRequest> Children { get; } = [];

    /// <summary>True while any of the bundles is not done.</summary>
    public bool IsLoading
    {
        get
        {
            if (Main is { isDone: false })
                return true;
            foreach (BundleRequest child in Children)
            {
                if (!child.isDone)
                    return true;
            }

            return false;
        }
    }

    public bool IsDownloading => Main is { IsDownloading: true } || Children.Exists(static child => child.IsDownloading);

    /// <summary>The average progress of the bundles.</summary>
    public float Progress
    {
        get
        {
            if (Main == null)
                return 1;
            float sum = Main.progress;
            foreach (BundleRequest child in Children)
                sum += child.progress;
            return sum / (Children.Count + 1);
        }
    }

    public void Load(AssetRequest request, bool isAsync)
    {
        VarnSystemImpl system = request.assetSystemImpl;
        Main = system.LoadBundle(request.mainBundle, isAsync);
        if (request.assetInfo == null)
            return;
        foreach (BundleInfo needed in system.BundleServices.GetAllDependBundleInfos(request.assetInfo))
        {
            if (system.LoadBundle(needed, isAsync) is { } child)
                Children.Add(child);
        }
    }

    /// <summary>True when all bundles are done, or at the first failed one, whose error is returned.</summary>
    public bool IsReady(out string? error)
    {
        error = null;
        if (Main != null && !IsReady(Main, ref error))
            return false;
        for (int i = 0; i < Children.Count && error == null; i++)
        {
            if (!IsReady(Children[i], ref error))
                return false;
        }

        return true;
    }

    public void Release()
    {
        Main?.Release();
        foreach (BundleRequest child in Children)
            child.Release();
        Children.Clear();
        Main = null;
    }

    private static bool IsReady(BundleRequest request, ref string? error)
    {
        if (request.isError)
            error = request.error;
        return request.isDone;
    }
}
