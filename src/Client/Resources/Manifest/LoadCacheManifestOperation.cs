namespace BrennAsset;

/// <summary>Reads a manifest from the cache. One that can't be read is deleted, so that it is fetched again.</summary>
public sealed class LoadCacheManifestOperation(string packageName, string packageVersion, bool locationToLower = false) : PackageOperation
{
    private DeserializeManifestOperation? deserializer;
    private string path = "";
    private ESteps steps;

    private enum ESteps
    {
        None,
        VerifyFileHash,
        LoadCacheManifest,
        CheckDeserializeManifest,
        Done,
    }

    public PackageManifest? Manifest { get; private set; }

    protected override void Begin() => steps = ESteps.VerifyFileHash;

    protected override void Step()
    {
        if (steps == ESteps.VerifyFileHash)
        {
            path = PersistentHelper.GetCacheManifestFilePath(packageName, packageVersion);
            if (!File.Exists(path))
            {
                steps = ESteps.Done;
                Fail($"Not found cache manifest file : {path}");
                return;
            }

            steps = ESteps.LoadCacheManifest;
        }

        if (steps == ESteps.LoadCacheManifest)
        {
            deserializer = new DeserializeManifestOperation(File.ReadAllBytes(path));
            OperationSystem.StartOperation(deserializer);
            steps = ESteps.CheckDeserializeManifest;
        }

        if (steps != ESteps.CheckDeserializeManifest)
            return;
        Progress = deserializer!.Progress;
        if (!deserializer.IsDone)
            return;
        steps = ESteps.Done;
        if (deserializer.Status == EOperationStatus.Failed)
        {
            File.Delete(path);
            Fail(deserializer.Error, deserializer.ErrorCode);
            return;
        }

        Prepare(deserializer.Manifest!);
        Succeed();
    }

    /// <summary>Validates the manifest and builds its lookup. An unusable one is deleted, or it would fail every later start.</summary>
    private void Prepare(PackageManifest manifest)
    {
        try
        {
            // Its bundles would be stored in the other package's cache.
            if (manifest.PackageName != packageName)
                throw new InvalidDataException($"The manifest {path} belongs to the package \"{manifest.PackageName}\".");
            manifest.InitAssetPathMapping(locationToLower);
            Manifest = manifest;
        }
        catch
        {
            File.Delete(path);
            throw;
        }
    }
}
