namespace BrennAsset;

/// <summary>Where a package takes its content from.</summary>
public enum EPlayMode
{
    /// <summary>The project's own folder.</summary>
    EditorSimulateMode = 0,
    /// <summary>The application's package and the cache.</summary>
    OfflinePlayMode = 1,
    /// <summary>Web requests.</summary>
    WebGLPlayMode = 2,
    /// <summary>The application's package, the cache and the content servers.</summary>
    HostPlayMode = 3,
}
