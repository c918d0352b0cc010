namespace Engine.Application;

/// <summary>The program's folders: absolute, with "/", and none at the end.</summary>
public static class Folders
{
    /// <summary>Where the program itself is.</summary>
    public static string Program => AppFacts.Latest.Program;
    /// <summary>The files that came with the program; read only.</summary>
    public static string Streaming => AppFacts.Latest.Streaming;
    /// <summary>Files that stay.</summary>
    public static string Persistent => AppFacts.Latest.Persistent;
    /// <summary>Files that may go at any time.</summary>
    public static string Temporary => AppFacts.Latest.Temporary;
}
