using Engine.Application;

namespace BrennAsset;

/// <summary>Reads the manifest that came with the application.</summary>
public sealed class LoadBuildinManifestOperation(string buildinPackageName, string buildinPackageVersion) : PackageOperation
{
    private const int Timeout = 30;

    private StageWebDataRequester? _downloader;
    private DeserializeManifestOperation? _deserializer;
    private ESteps _steps;

    private enum ESteps
    {
        None,
        LoadBuildinManifest,
        CheckDeserializeManifest,
        Done,
    }

    public PackageManifest? Manifest { get; private set; }

    protected override void Begin() => _steps = ESteps.LoadBuildinManifest;

    protected override void Step()
    {
        if (_steps == ESteps.LoadBuildinManifest)
            Load();
        if (_steps == ESteps.CheckDeserializeManifest)
            CheckDeserializer();
    }

    protected override void GiveBack()
    {
        _downloader?.Dispose();
        _downloader = null;
    }

    private void Load()
    {
        if (_downloader == null)
        {
            string fileName = BrennAssetSettingsData.GetManifestBinaryFileName(buildinPackageName, buildinPackageVersion);
            string filePath = PathHelper.MakeStreamingLoadPath($"{buildinPackageName}/{fileName}");
            Log.Info($"LoadBuildinManifestOperation,_buildinPackageName:{buildinPackageName},_buildinPackageVersion:{buildinPackageVersion}, filePath:{filePath}");
            _downloader = new StageWebDataRequester();
            _downloader.SendRequest(filePath, Timeout);
        }

        if (!_downloader.IsDone())
            return;
        if (_downloader.HasError())
        {
            _steps = ESteps.Done;
            Fail(_downloader.GetError());
            return;
        }

        _deserializer = new DeserializeManifestOperation(_downloader.GetData());
        GiveBack();
        OperationSystem.StartOperation(_deserializer);
        _steps = ESteps.CheckDeserializeManifest;
    }

    private void CheckDeserializer()
    {
        Progress = _deserializer!.Progress;
        if (!_deserializer.IsDone)
            return;
        _steps = ESteps.Done;
        if (_deserializer.Status == EOperationStatus.Succeed)
        {
            Manifest = _deserializer.Manifest;
            Succeed();
        }
        else
        {
            Fail(_deserializer.Error, _deserializer.ErrorCode);
        }
    }
}
