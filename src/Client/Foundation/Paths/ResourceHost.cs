using Engine.Application;

namespace QUON.Resource;

/// <summary>The kind of host, which decides the resource folders. The client uses the mobile layout (Other), on desktops too.</summary>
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
