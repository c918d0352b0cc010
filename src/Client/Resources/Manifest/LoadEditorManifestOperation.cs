namespace BrennAsset;

/// <summary>Reads the manifest of the project's folder.</summary>
public sealed class LoadEditorManifestOperation(string manifestFilePath) : PackageOperation
{
    private DeserializeManifestOperation? _deserializer;
    private ESteps _steps;

    private enum ESteps
    {
        None,
        LoadEditorManifest,
        CheckDeserializeManifest,
        Done,
    }

    public PackageManifest? Manifest { get; private set; }

    protected override void Begin() => _steps = ESteps.LoadEditorManifest;

    protected override void Step()
    {
        if (_steps == ESteps.LoadEditorManifest)
        {
            if (!File.Exists(manifestFilePath))
            {
                _steps = ESteps.Done;
                Fail($"Not found simulation manifest file : {manifestFilePath}");
                return;
            }

            _deserializer = new DeserializeManifestOperation(FileUtility.ReadAllBytes(manifestFilePath));
            OperationSystem.StartOperation(_deserializer);
            _steps = ESteps.CheckDeserializeManifest;
        }

        if (_steps != ESteps.CheckDeserializeManifest)
            return;
        Progress = _deserializer!.Progress;
        if (!_deserializer.IsDone)
            return;
        _steps = ESteps.Done;
        Manifest = _deserializer.Manifest;
        if (_deserializer.Status == EOperationStatus.Succeed)
            Succeed();
        else
            Fail(_deserializer.Error, _deserializer.ErrorCode);
    }
}
