namespace BrennAsset;

/// <summary>How a package is started. The kind says where its content comes from.</summary>
public abstract class InitializeParameters
{
    /// <summary>Whether locations are compared in lower case.</summary>
    public bool LocationToLower;
    public IDecryptionServices? DecryptionServices;
    /// <summary>The milliseconds of a frame that loading may take.</summary>
    public long LoadingMaxTimeSlice = long.MaxValue;
    public int DownloadFailedTryAgain = int.MaxValue;
}

public class EditorSimulateModeParameters : InitializeParameters
{
    public string SimulateManifestFilePath = "";
}

public class OfflinePlayModeParameters : InitializeParameters
{
    public IQueryServices? QueryServices;
}

public class WebGLPlayModeParameters : InitializeParameters
{
    public IQueryServices? QueryServices;
}

public class HostPlayModeParameters : InitializeParameters
{
    public string DefaultHostServer = "";
    /// <summary>Addresses to be tried one after the other, instead of the single one.</summary>
    public string[]? DefaultHostServers;
    public string FallbackHostServer = "";
    public IQueryServices? QueryServices;
}
