namespace varn;

/// <summary>The assets and plain files of a package that are loaded or on their way. Each is shared by all who ask for it.</summary>
internal sealed class AssetLoads
{
    private readonly List<AssetRequest> stepping = [];

    /// <summary>By the asset's path, or the name of a bundle that was asked for as a whole.</summary>
    public Dictionary<string, AssetRequest> Requests { get; } = [];

    /// <summary>Stepped in every frame.</summary>
    public List<AssetRequest> Loading { get; } = [];

    /// <summary>Done, well or not, and looked through for those that nobody holds.</summary>
    public List<AssetRequest> Loaded { get; } = [];

    /// <summary>Unloaded in this frame.</summary>
    public List<AssetRequest> Unused { get; } = [];

    public void Update()
    {
        if (Loading.Count > 0)
            StepAll();
        UnloadUnused();
    }

    /// <summary>The request that is there, with one more reference; it calls back again in the next frame.</summary>
    public AssetRequest? TakeExisting(string key, bool isAsync)
    {
        if (!Requests.TryGetValue(key, out AssetRequest? request))
            return null;
        if (!isAsync && !request.isDone)
            request.LoadImmediate();
        StepAgain(request);
        request.Retain();
        return request;
    }

    /// <summary>Enters a new request and begins its load.</summary>
    public AssetRequest Begin(AssetRequest request)
    {
        Requests.Add(request.url, request);
        StepAgain(request);
        request.Begin(() => Take(request));
        request.Retain();
        return request;
    }

    /// <summary>Steps a request again, so that it calls back whoever came after its completion.</summary>
    public void StepAgain(AssetRequest request)
    {
        if (request.IsInLoadingList)
            return;
        request.IsInLoadingList = true;
        Loading.Add(request);
    }

    /// <summary>Takes a request out of all lists.</summary>
    public void Take(AssetRequest request)
    {
        Forget(request);
        if (request.IsInLoadedList)
            Loaded.Remove(request);
        if (request.IsInLoadingList)
            Loading.Remove(request);
        request.IsInLoadingList = request.IsInLoadedList = false;
    }

    /// <summary>Empties the lists and gives what was in them; some more than once.</summary>
    public List<AssetRequest> TakeAll()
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

    /// <summary>Requests that wait for a stopped download stay as they are until all is unloaded, but nobody new gets them.</summary>
    public void ForgetDownloads()
    {
        foreach (AssetRequest request in Loading)
        {
            if (!request.IsDownloading)
                continue;
            Forget(request);
            // In this state the next step would start the download again.
            if (request.loadState == LoadState.Download)
                request.loadState = LoadState.CheckDownload;
        }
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
            // One that a callback asked for again is looked at when it has called back.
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
            Forget(request);
            request.Unload();
            if (VarnSystemImpl.loggable)
                VarnSystemImpl.Log($"UnloadAsset:{request.url}");
        }

        Unused.Clear();
    }

    private void Forget(AssetRequest request)
    {
        if (Requests.TryGetValue(request.url, out AssetRequest? present) && present == request)
            Requests.Remove(request.url);
    }
}
