/*
 * Holds fixed result texts, of which the two NotSupport ones are templates to be filled in before
 * use.
 */
namespace KXSDK.Runtime.Internal.Platform.WebGL.util;

/// <summary>Result messages of the mini-game platform.</summary>
public static class KXMPConstant
{
    public const string SDKInitSuccess = "SDK init success";
    public const string LoginSuccess = "Login success";
    /// <summary>
    /// For string.Format: "X" as the argument gives "Not support X platform login !".
    /// </summary>
    public const string LoginNotSupport = "Not support {0} platform login !";
    public const string LogoutSuccess = "Logout success";
    public const string ShareSuccess = "Share success";
    public const string LoggingIn = "Logging in...";
    public const string ShareNotSupport = "Not support {0} platform share !";
}
