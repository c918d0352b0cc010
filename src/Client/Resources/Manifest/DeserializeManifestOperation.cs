namespace BrennAsset;

/// <summary>Reads a manifest, as much of it in a frame as the runner has time for.</summary>
public sealed class DeserializeManifestOperation(byte[]? binaryData) : PackageOperation
{
    private readonly ManifestReader _reader = new(binaryData ?? []);
    private ESteps _steps;
    private PackageManifest? _manifest;
    private string _version = "";
    private int _total, _left;

    private enum ESteps
    {
        None,
        DeserializeFileHeader,
        PrepareAssetList,
        DeserializeAssetList,
        PrepareBundleList,
        DeserializeBundleList,
        Done,
    }

    public PackageManifest? Manifest { get; private set; }

    private protected override GameResSystemCode ThrownCode => GameResSystemCode.ManiFestDataError;

    protected override void Begin() => _steps = ESteps.DeserializeFileHeader;

    protected override void Step()
    {
        if (_steps == ESteps.DeserializeFileHeader)
        {
            if (!ReadHeader())
            {
                _steps = ESteps.Done;
                return;
            }

            _manifest = _reader.ReadHeader(_version);
            _steps = ESteps.PrepareAssetList;
        }

        if (_steps == ESteps.PrepareAssetList)
        {
            _total = _left = _reader.ReadAssetCount(_manifest!);
            _steps = ESteps.DeserializeAssetList;
        }

        if (_steps == ESteps.DeserializeAssetList)
        {
            while (_left > 0)
            {
                _manifest!.Add(_reader.ReadAsset());
                if (CountOne())
                    return;
            }

            _steps = ESteps.PrepareBundleList;
        }

        if (_steps == ESteps.PrepareBundleList)
        {
            _total = _left = _reader.ReadBundleCount(_manifest!);
            _steps = ESteps.DeserializeBundleList;
        }

        if (_steps == ESteps.DeserializeBundleList)
        {
            while (_left > 0)
            {
                _manifest!.Add(_reader.ReadBundle());
                if (CountOne())
                    return;
            }

            _manifest!.BindWavroAssets();
            Manifest = _manifest;
            _steps = ESteps.Done;
            Succeed();
        }
    }

    private bool ReadHeader()
    {
        if (binaryData is not { Length: > 0 })
        {
            Fail("", GameResSystemCode.ManiFestDataError);
            return false;
        }

        if (!_reader.ReadSign())
        {
            Fail("", GameResSystemCode.ManifestFileSignError);
            return false;
        }

        string error = _reader.ReadVersion(out _version);
        if (error.Length > 0)
            Fail(error, GameResSystemCode.ManiFestVersionError);
        return error.Length == 0;
    }

    /// <summary>Counts a record; tells whether the frame's time is used up.</summary>
    private bool CountOne()
    {
        _left--;
        Progress = 1 - (float)_left / _total;
        return OperationSystem.IsBusy;
    }
}
