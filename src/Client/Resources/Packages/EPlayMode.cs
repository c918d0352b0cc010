namespace BrennAsset;

/// <summary>Where a package takes its content from.</summary>
public enum EPlayMode
{
    /// <summary>From the project folder, in the editor.</summary>
    EditorSimulateMode = 0,
    /// <summary>From the built-in files and the cache.</summary>
    OfflinePlayMode = 1,
    /// <summary>From the built-in files, by web request.</summary>
    WebGLPlayMode = 2,
    /// <summary>From the built-in files, the cache and the content servers.</summary>
    HostPlayMode = 3,
}
