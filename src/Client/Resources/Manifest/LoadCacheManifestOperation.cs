namespace BrennAsset;

/// <summary>Reads a manifest from the cache. One that can't be read is deleted, so that it is fetched again.</summary>
public sealed class LoadCacheManifestOperation(string packageName, string packageVersion, bool locationToLower = false) : PackageOperation
{
    private DeserializeManifestOperation? _deserializer;
    private CachedManifest _file = null!;
    private byte[] _data = [];
    private ESteps _steps;

    private enum ESteps
    {
        None,
        VerifyFileHash,
        LoadCacheManifest,
        CheckDeserializeManifest,
        Done,
    }

    public PackageManifest? Manifest { get; private set; }

    protected override void Begin() => _steps = ESteps.VerifyFileHash;

    protected override void Step()
    {
        if (_steps == ESteps.VerifyFileHash)
        {
            _file = new CachedManifest(packageName, packageVersion);
            if (!File.Exists(_file.Path))
            {
                _steps = ESteps.Done;
                Fail($"Not found cache manifest file : {_file.Path}");
                return;
            }

            if (_file.Read() is not { } data)
            {
                _steps = ESteps.Done;
                _file.Delete();
                Fail($"The cache manifest file was changed : {_file.Path}");
                return;
            }

            _data = data;
            _steps = ESteps.LoadCacheManifest;
        }

        if (_steps == ESteps.LoadCacheManifest)
        {
            _deserializer = new DeserializeManifestOperation(_data);
            OperationSystem.StartOperation(_deserializer);
            _steps = ESteps.CheckDeserializeManifest;
        }

        if (_steps != ESteps.CheckDeserializeManifest)
            return;
        Progress = _deserializer!.Progress;
        if (!_deserializer.IsDone)
            return;
        _steps = ESteps.Done;
        if (_deserializer.Status == EOperationStatus.Failed)
        {
            _file.Delete();
            Fail(_deserializer.Error, _deserializer.ErrorCode);
            return;
        }

        Prepare(_deserializer.Manifest!);
        _file.Approve(_data);
        Succeed();
    }

    /// <summary>Finds out here whether the manifest can be used: its file would be found again at every start.</summary>
    private void Prepare(PackageManifest manifest)
    {
        try
        {
            manifest.InitAssetPathMapping(locationToLower);
            Manifest = manifest;
        }
        catch
        {
            _file.Delete();
            throw;
        }
    }
}
