using ClientKit;

namespace Plugins.ORVKStageMailSDK;

/// <summary>MD5 digests as lower-case hexadecimal text, and request signatures. A failure is logged and gives null; inputs are never logged.</summary>
public static class EncryptHelper
{
    private const string TAG = nameof(EncryptHelper);

    private static readonly Signatures signatures = new(static error => ORVKMailSDKLog.LogError(TAG + error));

    /// <summary>Signs a mail-service request. The time is in milliseconds since 1970, the key is the service secret.</summary>
    public static string? sign(string? appId, long time, string? privateKey) => signatures.ForService(appId, time, privateKey);

    public static string? sign(string? appId, string? userId, long time) => signatures.Labelled(appId, userId, time);

    public static string? stringMD5(string? input) => signatures.Digest(input);

    public static string byteArrayToHex(byte[] byteArray) => Convert.ToHexStringLower(byteArray);

    /// <summary>Hashes the rest of a stream; a null stream gives "".</summary>
    public static string? calculateMD5ByFile(Stream? fileStream, bool bClose)
    {
        if (fileStream != null)
            return signatures.Digest(fileStream, bClose);
        ORVKMailSDKLog.LogError(TAG + ":calculateMD5--fileStream not is Null!");
        return "";
    }
}
