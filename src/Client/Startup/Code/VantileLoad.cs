using System.Reflection;
using BrennAsset;
using Engine.Application;
using QUON.Resource;
using varn;

/// <summary>Loads the game's assemblies from the default package, once per process.</summary>
public class VantileLoad : StageBehaviourSingle<VantileLoad>
{
    private const string ManifestName = "vantile_manifest";
    private const string CodeSuffix = "_dll";

    private readonly HashSet<string> loadedNames = [];
    private VantileManifest? vantileManifests;
    private bool hasLoaded;
    private string manifestError = "";

    /// <summary>Loads all assemblies and invokes the callback within this call. If it throws, the next call continues with those still missing.</summary>
    public void LoadAssemblies(Action? callback)
    {
        if (hasLoaded)
        {
            callback?.Invoke();
            return;
        }

        vantileManifests = LoadManifest();
        LoadMetadataForAOTAssemblies(vantileManifests);
        LoadAssembly(vantileManifests);
        hasLoaded = true;
        callback?.Invoke();
    }

    protected override void OnStarted() => SceneObject.KeepAcrossScenes();

    private VantileManifest LoadManifest()
    {
        try
        {
            // Verify it like the code, so that a damaged copy is replaced instead of blocking every start.
            using var text = new StreamReader(new MemoryStream(Read(ManifestName)));
            VantileManifest manifest = Json.Read<VantileManifest>(text.ReadToEnd()) ?? throw new InvalidDataException($"{ManifestName} is empty.");
            Log.Info($"LoadManifest:{manifest}");
            return manifest;
        }
        catch (Exception e)
        {
            // The load is retried, so log each error only once.
            if (e.Message != manifestError)
                Log.Exception(e);
            manifestError = e.Message;
            return new VantileManifest();
        }
    }

    private static void LoadMetadataForAOTAssemblies(VantileManifest manifest)
    {
        foreach (string name in manifest.PatchAOTAssemblies ?? throw new InvalidDataException($"{ManifestName} has no list PatchAOTAssemblies."))
        {
            const MetadataMode mode = MetadataMode.Superset;
            Log.Info($"LoadMetadataForAOTAssembly:{name}. mode:{mode} ret:{App.AddMetadata(Read(name + CodeSuffix), mode)}");
        }
    }

    /// <summary>Reads a raw file. Throws unless it matches the hash in the package's manifest.</summary>
    private static byte[] Read(string name)
    {
        using RawFileRequest request = Load(name);
        return request.GetCheckedRawFileData();
    }

    private static RawFileRequest Load(string name)
    {
        // Look the name up first: loading an unknown one would log an error at every retry.
        RawFileRequest? request = BrennAssets.GetDefaultPackage()!.GetAssetInfo(name, ResourceType.BinaryData).IsInvalid
            ? null
            : AssetsManager.LoadRawFileSync(name);
        if (request == null)
            throw new FileNotFoundException($"The default package does not contain {name}.");
        if (request is { isDone: true, isError: false })
            return request;
        string reason = request.isError ? request.error! : "it is still being downloaded.";
        request.Release();
        throw new IOException($"{name} can't be read: {reason}");
    }

    private void LoadAssembly(VantileManifest manifest)
    {
        foreach (string name in manifest.HotUpdateAssemblies ?? [])
        {
            if (loadedNames.Contains(name))
                continue;
            Log.Info($"LoadAssembly,{name}");
            Assembly assembly = App.LoadCode(Read(name + CodeSuffix));
            loadedNames.Add(name);
            Log.Info($"LoadAssembly ok,{assembly.FullName} ok");
        }
    }
}
