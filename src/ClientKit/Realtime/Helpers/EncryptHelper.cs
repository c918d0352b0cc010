using ClientKit;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>MD5 digests as 32 small hexadecimal digits, and the signatures made of them.</summary>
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

    /// <summary>The digest of what is left of a stream.</summary>
    public static string? calculateMD5ByFile(Stream? fileStream, bool bClose) => signatures.Digest(fileStream, bClose);
}
