using ClientKit;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>MD5 hashes in lowercase hex and the request signatures built from them. A hashing error is logged and gives null.</summary>
public static class EncryptHelper
{
    private const string TAG = nameof(EncryptHelper);

    private static readonly Signatures signatures = new(static error => ORVKWebsocketSDKLog.Error(TAG, error));

    public static string? stringMD5(string? input) => signatures.Digest(input);

    public static string byteArrayToHex(byte[] byteArray) => Convert.ToHexStringLower(byteArray);

    public static string? sign(string? appId, long time, string? privateKey) => signatures.ForService(appId, time, privateKey);

    /// <summary>The signature of the connect query.</summary>
    public static string? signInitConfig(string? appid, string? userId, string? signTime) => signatures.ForConfiguration(appid, userId, signTime);

    public static string? sign(string? appId, string? userId, long time) => signatures.Labelled(appId, userId, time);

    public static string? stringTimeMD5(string time, string? appId, string? uid) => signatures.ForUser(time, appId, uid);

    /// <summary>Hashes the stream from its current position and closes it if <paramref name="bClose"/> is true. A null stream gives an empty string.</summary>
    public static string? calculateMD5ByFile(Stream? fileStream, bool bClose) => signatures.Digest(fileStream, bClose);
}
