namespace varn;

/// <summary>Tracks a package's scene requests. Unlike asset requests, they are never shared.</summary>
internal sealed class SceneLoads
{
    private readonly List<SceneAssetRequest> stepping = [];

    public List<SceneAssetRequest> Loading { get; } = [];

    public List<SceneAssetRequest> Loaded { get; } = [];

    public void Update()
    {
        if (Loading.Count > 0)
            StepAll();
        UnloadUnused();
    }

    public SceneAssetRequest Begin(SceneAssetRequest request)
    {
        request.Begin(static () => { });
        request.Retain();
        Loading.Add(request);
        return request;
    }

    /// <summary>Clears both lists and returns their requests.</summary>
    public List<AssetRequest> RemoveAll()
    {
        List<AssetRequest> all = [.. Loaded, .. Loading];
        Loaded.Clear();
        Loading.Clear();
        return all;
    }

    private void StepAll()
    {
        stepping.AddRange(Loading);
        foreach (SceneAssetRequest scene in stepping)
        {
            if (scene.Step() || !Loading.Remove(scene))
                continue;
            if (!scene.isError)
            {
                Loaded.Add(scene);
                continue;
            }

            scene.LogFailure();
            scene.Release();
            scene.Unload();
        }

        stepping.Clear();
    }

    private void UnloadUnused()
    {
        for (int i = Loaded.Count - 1; i >= 0; i--)
        {
            SceneAssetRequest scene = Loaded[i];
            if (!scene.IsUnused())
                continue;
            Loaded.RemoveAt(i);
            if (VarnSystemImpl.loggable)
                VarnSystemImpl.Log($"UnloadScene:{scene.url}");
            scene.Unload();
        }
    }
}
