using Engine.Application;

namespace Runebook;

/// <summary>Constants of an earlier script framework, for game code that still uses them.</summary>
public static class AppConst
{
    public const bool UpdateMode = false;
    public const bool LuaByteMode = true;
    public const string AppName = "Runebook";
    public const string LuaJit64Dir = "jit64";
    public const string LuaJit32Dir = "jit32";
    public const string ExtName = ".stage3d";
    public const string AssetDir = "StreamingAssets";
    public const string LuaBinarySuffix = "bytes";

    public static string UserId = "";
    public static int SocketPort;

    static AppConst() => App.Ended += static () => (UserId, SocketPort) = ("", 0);

    public static string FrameworkRoot => $"{Folders.Program}/client-code/{AppName}";

    public static string FrameworkRoot2 => $"{Folders.Program}/client-code-update/{AppName}";
}
