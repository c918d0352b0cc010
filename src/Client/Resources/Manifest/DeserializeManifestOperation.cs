namespace BrennAsset;

/// <summary>Parses a manifest, spread over several frames if it exceeds the operations' time slice.</summary>
public sealed class DeserializeManifestOperation(byte[]? binaryData) : PackageOperation
{
    private readonly ManifestReader reader = new(binaryData ?? []);
    private ESteps steps;
    private PackageManifest? manifest;
    private string version = "";
    private int total, left;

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

    private protected override GameResSystemCode ExceptionCode => GameResSystemCode.ManiFestDataError;

    protected override void Begin() => steps = ESteps.DeserializeFileHeader;

    protected override void Step()
    {
        if (steps == ESteps.DeserializeFileHeader)
        {
            if (!ReadHeader())
            {
                steps = ESteps.Done;
                return;
            }

            manifest = reader.ReadHeader(version);
            steps = ESteps.PrepareAssetList;
        }

        if (steps == ESteps.PrepareAssetList)
        {
            total = left = reader.ReadAssetCount(manifest!);
            steps = ESteps.DeserializeAssetList;
        }

        if (steps == ESteps.DeserializeAssetList)
        {
            while (left > 0)
            {
                reader.ReadAsset(manifest!);
                if (CountRecord())
                    return;
            }

            steps = ESteps.PrepareBundleList;
        }

        if (steps == ESteps.PrepareBundleList)
        {
            total = left = reader.ReadBundleCount(manifest!);
            steps = ESteps.DeserializeBundleList;
        }

        if (steps == ESteps.DeserializeBundleList)
        {
            while (left > 0)
            {
                manifest!.Add(reader.ReadBundle());
                if (CountRecord())
                    return;
            }

            manifest!.BindWavroAssets();
            Manifest = manifest;
            steps = ESteps.Done;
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

        if (!reader.ReadSign())
        {
            Fail("", GameResSystemCode.ManifestFileSignError);
            return false;
        }

        string error = reader.ReadVersion(out version);
        if (error.Length > 0)
            Fail(error, GameResSystemCode.ManiFestVersionError);
        return error.Length == 0;
    }

    /// <summary>Updates the progress after one record. True if the frame's time slice is used up.</summary>
    private bool CountRecord()
    {
        left--;
        Progress = 1 - (float)left / total;
        return OperationSystem.IsBusy;
    }
}
