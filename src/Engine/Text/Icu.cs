using System.Runtime.InteropServices;
using Engine.Application;

namespace Engine.Text;

/// <summary>Functions of the system's ICU library that the class library uses but doesn't offer.</summary>
internal static unsafe class Icu
{
    private const int EmojiPresentation = 58;

    // Installations on Linux carry their major version in the file name and in each function's name.
    private const int MinVersion = 50, MaxVersion = 150;

    private static readonly (nint Library, int Version) icu = Find();
    private static readonly delegate* unmanaged[Cdecl]<int, int, byte> hasProperty = (delegate* unmanaged[Cdecl]<int, int, byte>)Function("u_hasBinaryProperty");

    /// <summary>Whether the character is an emoji even without a variation selector; false without ICU.</summary>
    public static bool IsEmoji(int codePoint) => hasProperty != null && hasProperty(codePoint, EmojiPresentation) != 0;

    /// <summary>A function's address; 0 if the library is missing.</summary>
    public static nint Function(string name)
    {
        if (icu.Library == 0)
            return 0;
        return NativeLibrary.TryGetExport(icu.Library, icu.Version == 0 ? name : $"{name}_{icu.Version}", out nint address) ? address : 0;
    }

    private static (nint Library, int Version) Find()
    {
        nint found;
        if (AppState.CurrentPlatform == Platform.Windows)
            return (NativeLibrary.TryLoad("icu.dll", typeof(Icu).Assembly, DllImportSearchPath.System32, out found) ? found : 0, 0);
        if (AppState.CurrentPlatform == Platform.MacOs)
            return (NativeLibrary.TryLoad("/usr/lib/libicucore.dylib", out found) ? found : 0, 0);
        for (int version = MaxVersion; version >= MinVersion; version--)
        {
            if (NativeLibrary.TryLoad($"libicuuc.so.{version}", out found))
                return (found, version);
        }

        return (0, 0);
    }
}
