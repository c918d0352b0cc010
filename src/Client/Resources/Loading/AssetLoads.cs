namespace varn;

/// <summary>Tracks a package's asset and raw file requests. All loads of one asset share one request.</summary>
internal sealed class AssetLoads
{
    private readonly List<AssetRequest> stepping = [];

    /// <summary>The requests by asset path, or by bundle name where a whole bundle was requested.</summary>
    public Dictionary<string, AssetRequest> Requests { get; } = [];

    /// <summary>The requests that are updated in every frame.</summary>
    public List<AssetRequest> Loading { get; } = [];

    /// <summary>The requests that have succeeded or failed. Each is unloaded when its reference count reaches zero.</summary>
    public List<AssetRequest> Loaded { get; } = [];

    /// <summary>The requests being unloaded; empty outside of the update.</summary>
    public List<AssetRequest> Unused { get; } = [];

    public void Update()
    {
        if (Loading.Count > 0)
            StepAll();
        UnloadUnused();
    }

    /// <summary>Retains and returns the existing request for a key, or null. Its callbacks are invoked again in the next frame.</summary>
    public AssetRequest? RetainExisting(string key, bool isAsync)
    {
        if (!Requests.TryGetValue(key, out AssetRequest? request))
            return null;
        if (!isAsync && !request.isDone)
            request.LoadImmediate();
        AddToLoading(request);
        request.Retain();
        return request;
    }

    /// <summary>Registers a new request, starts its load and retains it for the caller.</summary>
    public AssetRequest Begin(AssetRequest request)
    {
        Requests.Add(request.url, request);
        AddToLoading(request);
        request.Begin(() => Remove(request));
        request.Retain();
        return request;
    }

    /// <summary>Puts a request into the loading list, so that callbacks added after its completion are invoked.</summary>
    public void AddToLoading(AssetRequest request)
    {
        if (request.IsInLoadingList)
            return;
        request.IsInLoadingList = true;
        Loading.Add(request);
    }

    /// <summary>Removes a request from all lists without unloading it.</summary>
    public void Remove(AssetRequest request)
    {
        Unregister(request);
        if (request.IsInLoadedList)
            Loaded.Remove(request);
        if (request.IsInLoadingList)
            Loading.Remove(request);
        request.IsInLoadingList = request.IsInLoadedList = false;
    }

    /// <summary>Clears all lists and returns their requests, possibly with duplicates.</summary>
    public List<AssetRequest> RemoveAll()
    {
        List<AssetRequest> all = [.. Requests.Values, .. Loading, .. Loaded, .. Unused];
        Requests.Clear();
        Loading.Clear();
        Loaded.Clear();
        Unused.Clear();
        foreach (AssetRequest request in all)
            request.IsInLoadingList = request.IsInLoadedList = false;
        return all;
    }

    private void StepAll()
    {
        stepping.AddRange(Loading);
        foreach (AssetRequest request in stepping)
        {
            if (!request.IsInLoadingList || request.Step() || !request.IsInLoadingList)
                continue;
            // Code that awaited the request has resumed inside the step and may have loaded it again.
            if (request is { loadState: LoadState.Loaded, HasPendingCallbacks: true })
                continue;
            request.IsInLoadingList = false;
            Loading.Remove(request);
            if (!request.IsInLoadedList)
            {
                request.IsInLoadedList = true;
                Loaded.Add(request);
            }

            if (request.isError)
                request.LogFailure();
        }

        stepping.Clear();
    }

    private void UnloadUnused()
    {
        List<AssetRequest> loaded = Loaded;
        for (int i = 0; i < loaded.Count; i++)
        {
            // A request that was loaded again must invoke its new callbacks before it is unloaded.
            if (loaded[i].IsUnused() && !loaded[i].IsInLoadingList)
                Unused.Add(loaded[i]);
        }

        if (Unused.Count == 0)
            return;
        foreach (AssetRequest request in Unused)
            request.IsInLoadedList = false;
        loaded.RemoveAll(static request => !request.IsInLoadedList);
        foreach (AssetRequest request in Unused)
        {
            Unregister(request);
            request.Unload();
            if (VarnSystemImpl.loggable)
                VarnSystemImpl.Log($"UnloadAsset:{request.url}");
        }

        Unused.Clear();
    }

    private void Unregister(AssetRequest request)
    {
        if (Requests.TryGetValue(request.url, out AssetRequest? present) && present == request)
            Requests.Remove(request.url);
    }
}
