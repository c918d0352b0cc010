using BrennAsset;
using Engine.Application;

namespace varn;

/// <summary>The bundles of a package that are open or on their way. Only some are opened at a time, and each stays as long as one that needs it.</summary>
internal sealed class BundleLoads(VarnSystemImpl system)
{
    private const int UnloadPasses = 10;

    private readonly List<BundleRequest> stepping = [];

    public Dictionary<string, BundleRequest> Requests { get; } = [];

    /// <summary>Being opened.</summary>
    public List<BundleRequest> Loading { get; } = [];

    /// <summary>Waiting to be opened.</summary>
    public List<BundleRequest> Waiting { get; } = [];

    /// <summary>Without holder; empty outside of the step.</summary>
    public List<BundleRequest> Unused { get; } = [];

    /// <summary>Without holder, but needed by one that is still there.</summary>
    public List<BundleRequest> StillNeeded { get; } = [];

    /// <summary>Whether a bundle lost its last holder since the last look.</summary>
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

    /// <summary>The request for a bundle, with one more reference.</summary>
    public BundleRequest? Load(BundleInfo bundleInfo, bool isAsync)
    {
        string name = bundleInfo.Bundle.BundleName;
        // One that failed may have holders or parents for long: others need not wait for them to try again.
        if (Requests.TryGetValue(name, out BundleRequest? request) && !request.isError)
        {
            request.Retain();
            if (!request.isDone && !isAsync)
                request.LoadImmediate();
            return request;
        }

        request = RequestMaker.ForBundle(bundleInfo, isAsync);
        if (request == null)
            return null;
        (request.name, request.mainBundle, request.assetSystemImpl) = (name, bundleInfo, system);
        // Now, while the manifest is active to which these numbers belong.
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

    /// <summary>Empties the lists and gives what was in them; some more than once.</summary>
    public List<AssetRequest> TakeAll()
    {
        List<AssetRequest> all = [.. Requests.Values, .. Loading, .. Unused, .. StillNeeded, .. Waiting];
        Requests.Clear();
        Loading.Clear();
        Unused.Clear();
        StillNeeded.Clear();
        Waiting.Clear();
        return all;
    }

    /// <summary>Drops the requests whose download was cancelled or has not started yet.</summary>
    public void ForgetDownloads()
    {
        foreach (BundleRequest request in Loading.Concat(Waiting).Where(static request => request.IsDownloading))
            Requests.Remove(request.name!);
        Loading.RemoveAll(static request => request.IsDownloading);
        Waiting.RemoveAll(static request => request.IsDownloading);
        foreach (BundleRequest request in Requests.Values)
            request.IsRepairing = false;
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
            // Nobody waited for it to the end: without the mark it would stay for good.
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
            UnloadThoseNotNeeded();
    }

    /// <summary>What is left is looked at again if one has gone that may have needed it.</summary>
    private void UnloadThoseNotNeeded()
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
