/*
 * Builds paths under the engine's streaming folder, evaluated anew at each access.
 * DebugSDKAPI.ReadVersion loads VERSION_FILE_PATH through a web request, not file calls.
 */
using Engine.Application;

namespace Plugins.ORVKDebugSDK;

/// <summary>The location of the SDK version file in the streaming folder.</summary>
public static class DebugSDKPath
{
    public const string FOLDER_DEBUGSDK = "DebugSDK";
    public const string FILENAME = "SDKVersionFile.json";
    public const string FOLDER_METANAME = "DebugSDK.meta";

    public static string VERSION_FILE_PATH => $"{DEBUGSDK_FOLDER}/{FILENAME}";

    public static string DEBUGSDK_FOLDER => $"{Folders.Streaming}/{FOLDER_DEBUGSDK}";

    public static string DEBUGSDK_FOLDERMETA_PATH => $"{Folders.Streaming}/{FOLDER_METANAME}";
}
