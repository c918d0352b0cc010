using System.Security.Cryptography;
using System.Text;
using Engine.Application;
using Engine.Assets;
using Engine.Input;

namespace Runebook;

/// <summary>Helpers from an earlier script framework, for game code that still calls them.</summary>
public static class Util
{
    public const string server_pb_name = "server_pb.bin";

    public static byte[]? preloadServerPbBytes;

    private delegate bool Parser<T>(string text, out T value);

    public static string DataPath => $"{ResourcePath.persistentBundlePath}/";

    public static string CustomResPath => $"{DataPath}/custom_res/";

    public static void PreloadServerPbAsync(Action? action) { }

    /// <summary>True if querying the mouse throws, that is, if input is unavailable.</summary>
    public static bool CheckInputSystem()
    {
        try
        {
            Mouse.Held(0);
            return false;
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return true;
        }
    }

    public static string md5(string source) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(source)));

    public static void ClearMemory()
    {
        GC.Collect();
        LoadedAssets.UnloadUnused();
    }

    public static string? GetBinaryFilePath(string fileName) => HotfixManager.GetBinaryFilePath(fileName);

    public static int[] StringToInts(string info) => Numbers<int>(info, int.TryParse, "StringToInts is error");

    public static long[] StringToLongs(string info) => Numbers<long>(info, long.TryParse, "StringToLongs is error");

    private static T[] Numbers<T>(string info, Parser<T> parse, string error) => Array.ConvertAll(info.Split(';'), part =>
    {
        if (!parse(part, out T value))
            LeveledLog.Error(error);
        return value;
    });
}
