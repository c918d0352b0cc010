namespace Engine.Application;

/// <summary>The application's folders, as absolute paths with forward slashes and no trailing slash.</summary>
public static class Folders
{
    /// <summary>The folder that contains the executable.</summary>
    public static string Program => AppState.Latest.Program;
    /// <summary>The folder of read-only content shipped with the application.</summary>
    public static string Streaming => AppState.Latest.Streaming;
    /// <summary>The writable folder for data that must survive restarts.</summary>
    public static string Persistent => AppState.Latest.Persistent;
    /// <summary>The writable folder for caches, which may be deleted at any time.</summary>
    public static string Temporary => AppState.Latest.Temporary;
}
