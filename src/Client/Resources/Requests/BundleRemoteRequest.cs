namespace varn;

/// <summary>Downloads a bundle and then opens it on a worker thread.</summary>
public class BundleRemoteRequest : BundleRequest
{
    public BundleRemoteRequest() => IsAsync = true;

    /// <summary>The download URLs, tried in order.</summary>
    public string[]? urls { get; set; }

    public override float progress => loadState switch
    {
        LoadState.Init => 0,
        LoadState.Loaded or LoadState.Unload => 1,
        LoadState.Download => 0.5f,
        _ => _request == null ? 1 : _request.Progress * 0.5f + 0.5f,
    };

    internal override bool IsDownloading => loadState is LoadState.Init or LoadState.Download;

    public override void Load() => StartDownload();
}
