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
        string file = name.EndsWith(Extension, StringComparison.OrdinalIgnoreCase) ? name : name + Extension, plain = Path.GetFileNameWithoutExtension(file);
        if (Find(file) is not var (source, path))
        {
            loading.End(null, $"There is no scene \"{name}\" in an open bundle or built in.");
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

    /// <summary>Finds a scene by the end of its path. For "start", "Scene/start.scene" is closer than "Scene/forest/start.scene".</summary>
    private (AssetSource Source, string Path)? Find(string file) =>
        (from source in store.Bundles.Select(AssetSource (bundle) => bundle.Source).Append(store.BuiltIns)
         from path in source.Index.Paths
         where ("/" + path).EndsWith("/" + file, StringComparison.OrdinalIgnoreCase)
         orderby source == store.BuiltIns, path.Length
         select ((AssetSource, string)?)(source, path)).FirstOrDefault();

    private sealed record Request(string Name, AssetSource Source, string Path, Loading<string> Loading)
    {
        public bool IsReady { get; set; }

        /// <summary>The frame of the request; the switch happens in a later one.</summary>
        public int Frame { get; } = Clocks.Latest.Frame;
    }
}
