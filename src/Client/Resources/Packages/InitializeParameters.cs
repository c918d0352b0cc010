namespace BrennAsset;

/// <summary>The settings for initializing a package. The subclass selects the play mode.</summary>
public abstract class InitializeParameters
{
    /// <summary>Whether locations are compared in lower case.</summary>
    public bool LocationToLower;
    public IDecryptionServices? DecryptionServices;
    /// <summary>The time budget for loading per frame, in milliseconds.</summary>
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
    /// <summary>Base URLs that are tried in order. If there are any, they replace <see cref="DefaultHostServer"/>.</summary>
    public string[]? DefaultHostServers;
    public string FallbackHostServer = "";
    public IQueryServices? QueryServices;
}
