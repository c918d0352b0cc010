using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>Loads scenes and switches to them in request order.</summary>
internal sealed class SceneSwitch(AssetStore store, SceneTree tree)
{
    private const string Extension = ".scene";

    private readonly Queue<Request> requests = new();

    public event Action<string>? Changed;

    public string Name => tree.SceneName;

    public Loading<string> Load(string name)
    {
        var loading = new Loading<string>();
        string plain = name[(name.LastIndexOf('/') + 1)..];
        if (plain.EndsWith(Extension, StringComparison.OrdinalIgnoreCase))
            plain = plain[..^Extension.Length];
        if (Find(plain + Extension) is not var (source, path))
        {
            loading.End(null, $"There is no scene \"{plain}\" in an open bundle or built in.");
            return loading;
        }

        var request = new Request(plain, source, path, loading);
        requests.Enqueue(request);
        store.Load(new AssetBatch([(source, path)], () => loading.IsCancelled, progress => loading.Progress = progress, () => request.IsReady = true));
        return loading;
    }

    /// <summary>Performs the scene switches that have finished loading. Called at the start of a frame.</summary>
    public void Run()
    {
        while (requests.TryPeek(out Request? request) && (request.IsReady && request.Frame != Clocks.Latest.Frame || request.Loading.IsCancelled))
        {
            requests.Dequeue();
            if (!request.Loading.IsCancelled)
                Change(request);
        }
    }

    private void Change(Request request)
    {
        if (request.Source.Get(request.Path).Asset is not StoredScene scene)
        {
            request.Loading.End(null, $"The scene \"{request.Name}\" is broken.");
            return;
        }

        tree.Clear(keptToo: false);
        tree.SceneName = request.Name;
        scene.Make();
        Callbacks.Run(ref Changed, request.Name);
        request.Loading.End(request.Name);
    }

    private (AssetSource Source, string Path)? Find(string file)
    {
        if (store.Find(null, file) is { } found)
            return found;
        return store.BuiltIns.Index.Find(file) is { } path ? (store.BuiltIns, path) : null;
    }

    private sealed record Request(string Name, AssetSource Source, string Path, Loading<string> Loading)
    {
        public bool IsReady { get; set; }

        /// <summary>The frame of the request; the switch happens in a later one.</summary>
        public int Frame { get; } = Clocks.Latest.Frame;
    }
}
