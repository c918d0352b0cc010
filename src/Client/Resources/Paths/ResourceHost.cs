using Engine.Application;

namespace QUON.Resource;

/// <summary>In what the client runs; the folders of its resources depend on it. This build is the phone's, on desktops too.</summary>
internal static class ResourceHost
{
    static ResourceHost() => App.Ended += static () => Current = Kind.Other;

    public enum Kind
    {
        Other,
        WindowsEditor,
        MacEditor,
        WindowsPlayer,
        MacPlayer,
    }

    public static Kind Current { get; set; }

    public static bool IsEditor => Current is Kind.WindowsEditor or Kind.MacEditor;

    public static string FindPersistentFolder() => Current switch
    {
        Kind.WindowsEditor or Kind.MacEditor => Path.GetFullPath($"{Folders.Program}/..").Replace('\\', '/'),
        Kind.MacPlayer => $"{Folders.Program}/Resources/Data/StreamingAssets",
        Kind.WindowsPlayer => Folders.Streaming,
        _ => Folders.Persistent,
    };
}
