using Engine.Application;

namespace BrennAsset;

/// <summary>Reads the manifest that came with the application.</summary>
public sealed class LoadBuildinManifestOperation(string buildinPackageName, string buildinPackageVersion) : PackageOperation
{
    private const int Timeout = 30;

    private StageWebDataRequester? downloader;
    private DeserializeManifestOperation? deserializer;
    private ESteps steps;

    private enum ESteps
    {
        None,
        LoadBuildinManifest,
        CheckDeserializeManifest,
        Done,
    }

    public PackageManifest? Manifest { get; private set; }

    protected override void Begin() => steps = ESteps.LoadBuildinManifest;

    protected override void Step()
    {
        if (steps == ESteps.LoadBuildinManifest)
            Load();
        if (steps == ESteps.CheckDeserializeManifest)
            CheckDeserializer();
    }

    protected override void ReleaseResources()
    {
        downloader?.Dispose();
        downloader = null;
    }

    private void Load()
    {
        if (downloader == null)
        {
            string fileName = BrennAssetSettingsData.GetManifestBinaryFileName(buildinPackageName, buildinPackageVersion);
            string filePath = PathHelper.MakeStreamingLoadPath($"{buildinPackageName}/{fileName}");
            Log.Info($"LoadBuildinManifestOperation,_buildinPackageName:{buildinPackageName},"
                + $"_buildinPackageVersion:{buildinPackageVersion}, filePath:{filePath}");
            downloader = new StageWebDataRequester();
            downloader.SendRequest(filePath, Timeout);
        }

        if (!downloader.IsDone())
            return;
        if (downloader.HasError())
        {
            steps = ESteps.Done;
            Fail(downloader.GetError());
            return;
        }

        deserializer = new DeserializeManifestOperation(downloader.GetData());
        ReleaseResources();
        OperationSystem.StartOperation(deserializer);
        steps = ESteps.CheckDeserializeManifest;
    }

    private void CheckDeserializer()
    {
        Progress = deserializer!.Progress;
        if (!deserializer.IsDone)
            return;
        steps = ESteps.Done;
        if (deserializer.Status == EOperationStatus.Succeed)
        {
            Manifest = deserializer.Manifest;
            Succeed();
        }
        else
        {
            Fail(deserializer.Error, deserializer.ErrorCode);
        }
    }
}
