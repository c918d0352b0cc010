namespace BrennAsset;

/// <summary>Reads the manifest for the editor's simulate mode.</summary>
public sealed class LoadEditorManifestOperation(string manifestFilePath) : PackageOperation
{
    private DeserializeManifestOperation? deserializer;
    private ESteps steps;

    private enum ESteps
    {
        None,
        LoadEditorManifest,
        CheckDeserializeManifest,
        Done,
    }

    public PackageManifest? Manifest { get; private set; }

    protected override void Begin() => steps = ESteps.LoadEditorManifest;

    protected override void Step()
    {
        if (steps == ESteps.LoadEditorManifest)
        {
            if (!File.Exists(manifestFilePath))
            {
                steps = ESteps.Done;
                Fail($"Not found simulation manifest file : {manifestFilePath}");
                return;
            }

            deserializer = new DeserializeManifestOperation(FileUtility.ReadAllBytes(manifestFilePath));
            OperationSystem.StartOperation(deserializer);
            steps = ESteps.CheckDeserializeManifest;
        }

        if (steps != ESteps.CheckDeserializeManifest)
            return;
        Progress = deserializer!.Progress;
        if (!deserializer.IsDone)
            return;
        steps = ESteps.Done;
        Manifest = deserializer.Manifest;
        if (deserializer.Status == EOperationStatus.Succeed)
            Succeed();
        else
            Fail(deserializer.Error, deserializer.ErrorCode);
    }
}
