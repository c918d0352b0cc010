using BrennAsset;
using Engine.Application;

namespace varn;

/// <summary>Tracks a package's bundle requests. Limits how many open at once, and keeps a bundle loaded while another depends on it.</summary>
internal sealed class BundleLoads(VarnSystemImpl system)
{
    private const int UnloadPasses = 10;

    private readonly List<BundleRequest> stepping = [];

    public Dictionary<string, BundleRequest> Requests { get; } = [];

    /// <summary>The bundles being downloaded or opened.</summary>
    public List<BundleRequest> Loading { get; } = [];

    /// <summary>The bundles that wait for a free load slot.</summary>
    public List<BundleRequest> Waiting { get; } = [];

    /// <summary>The bundles whose reference count is zero; empty outside of the update.</summary>
    public List<BundleRequest> Unused { get; } = [];

    /// <summary>The unused bundles that a loaded bundle still depends on; empty outside of the update.</summary>
    public List<BundleRequest> StillNeeded { get; } = [];

    /// <summary>True if a bundle's reference count has reached zero since the last unload pass.</summary>
    public bool IsDirty { get; set; }

    public void Update()
    {
        StartWaiting();
        if (Loading.Count > 0)
            StepAll();
        foreach (BundleRequest request in Requests.Values)
            request.DiscardFileAfterReadError();
        if (IsDirty)
            UnloadUnused();
    }

    /// <summary>Retains and returns the bundle's request, creating it if needed. Null in a play mode without bundles.</summary>
    public BundleRequest? Load(BundleInfo bundleInfo, bool isAsync)
    {
        string name = bundleInfo.Bundle.BundleName;
        // A failed request may stay referenced for long, so a new load replaces it and tries again.
        if (Requests.TryGetValue(name, out BundleRequest? request) && !request.isError)
        {
            request.Retain();
            if (!request.isDone && !isAsync)
                request.LoadImmediate();
            return request;
        }

        request = RequestFactory.ForBundle(bundleInfo, isAsync);
        if (request == null)
            return null;
        request.name = name;
        request.mainBundle = bundleInfo;
        request.assetSystemImpl = system;
        // Resolve the parents' IDs now: they belong to the active manifest, which an update may replace.
        bundleInfo.Bundle.GetParentBundleNames(system);
        Requests[name] = request;
        if (VarnSystemImpl.curBundlePreframe >= 1 && request.IsAsync)
        {
            Waiting.Add(request);
        }
        else
        {
            request.Begin(() => Requests.Remove(name));
            Loading.Add(request);
            if (VarnSystemImpl.loggable)
                VarnSystemImpl.Log($"LoadBundle: {name}");
        }

        request.Retain();
        return request;
    }

    /// <summary>Clears all lists and returns their requests, possibly with duplicates.</summary>
    public List<AssetRequest> RemoveAll()
    {
        List<AssetRequest> all = [.. Requests.Values, .. Loading, .. Unused, .. StillNeeded, .. Waiting];
        Requests.Clear();
        Loading.Clear();
        Unused.Clear();
        StillNeeded.Clear();
        Waiting.Clear();
        return all;
    }

    /// <summary>Starts waiting bundles in order, up to the limit. Downloads don't count: offline they would block the bundles on the disk.</summary>
    private void StartWaiting()
    {
        if (Waiting.Count == 0)
            return;
        int opening = 0;
        foreach (BundleRequest request in Loading)
        {
            if (!request.IsDownloading)
                opening++;
        }

        for (int i = 0; i < Waiting.Count && opening < VarnSystemImpl.curBundlePreframe;)
        {
            BundleRequest request = Waiting[i];
            if (request.loadState is not (LoadState.Init or LoadState.Loaded))
            {
                i++;
                continue;
            }

            Waiting.RemoveAt(i);
            if (VarnSystemImpl.loggable)
                VarnSystemImpl.Log($"Remove {request.name} from to load bundles by {(request.loadState == LoadState.Init ? "init" : "loaded")} state.");
            if (request.loadState != LoadState.Init)
                continue;
            Loading.Add(request);
            try
            {
                request.Load();
            }
            catch (Exception e)
            {
                Log.Exception(e);
                request.Fail(e.Message);
            }

            if (!request.IsDownloading)
                opening++;
        }
    }

    private void StepAll()
    {
        stepping.AddRange(Loading);
        foreach (BundleRequest request in stepping)
        {
            if (request.Step() || !Loading.Remove(request))
                continue;
            // The bundle was released while it was loading; without the flag it would never be unloaded.
            if (request.IsUnused())
                IsDirty = true;
        }

        stepping.Clear();
    }

    private void UnloadUnused()
    {
        IsDirty = false;
        Unused.Clear();
        foreach (BundleRequest request in Requests.Values)
        {
            if (request.isDone && request.IsUnused())
                Unused.Add(request);
        }

        for (int pass = 0; pass < UnloadPasses && Unused.Count > 0; pass++)
            RunUnloadPass();
    }

    /// <summary>One unload pass. If it unloads any bundle, those that were still needed become candidates for the next pass.</summary>
    private void RunUnloadPass()
    {
        bool unloaded = false;
        foreach (BundleRequest request in Unused)
        {
            if (request.HasParentBundle())
            {
                StillNeeded.Add(request);
                continue;
            }

            unloaded = true;
            request.Unload();
            if (VarnSystemImpl.loggable)
                VarnSystemImpl.Log($"UnloadBundle:{request.name}");
            Requests.Remove(request.name!);
        }

        Unused.Clear();
        if (unloaded)
            Unused.AddRange(StillNeeded);
        StillNeeded.Clear();
    }
}
