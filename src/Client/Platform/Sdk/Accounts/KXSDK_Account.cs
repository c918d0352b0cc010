using KXSDK.Account;
using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Interface;

/// <summary>Login, logout and account management. Results are delivered to the account handler later, on the main thread.</summary>
public static class KXSDK_Account
{
    /// <summary>Sets the handler for the results of all account operations, replacing the previous one.</summary>
    public static void AddAccountHandler(this QuonSDK sdk, Action<AccountHandlerType, KXAccountResult>? handler) => KXInternal.AccountHandler = handler;

    public static void Login(this QuonSDK sdk, LoginType type) => KXInternal.Platform.Login(type);

    public static void LoginPassword(this QuonSDK sdk, string username, string pwd) => KXInternal.Platform.LoginPassword(username, pwd);

    public static void ResetAccount(this QuonSDK sdk) => KXInternal.Platform.ResetAccount();

    public static void SwitchAccount(this QuonSDK sdk, SocialType type, bool silent) => KXInternal.Platform.SwitchAccount(type, silent);

    public static void BindAccount(this QuonSDK sdk, SocialType type, bool silent) => KXInternal.Platform.BindAccount(type, silent);

    public static void UpdateBindAccount(this QuonSDK sdk, SocialType type) => KXInternal.Platform.UpdateBindAccount(type);

    public static void UnbindAccount(this QuonSDK sdk, SocialType type) => KXInternal.Platform.UnbindAccount(type);

    public static void DeleteAccount(this QuonSDK sdk) => KXInternal.Platform.DeleteAccount();

    /// <summary>Cancels a pending account deletion.</summary>
    public static void RecoverAccount(this QuonSDK sdk) => KXInternal.Platform.RecoverAccount();

    public static void Logout(this QuonSDK sdk) => KXInternal.Platform.Logout();

    /// <summary>Opens the account management UI. There is no callback.</summary>
    public static void UserCenter(this QuonSDK sdk) => KXInternal.Platform.UserCenter();

    /// <summary>Returns the logged-in user, or null if no user is logged in.</summary>
    public static KXUser? GetCurrentUser(this QuonSDK sdk) => KXInternal.CurrentUser;

    /// <summary>Asks the player to verify their identity by phone or email. The handler is invoked later, on the main thread.</summary>
    public static void SafeVerify(this QuonSDK sdk, VerifyType verifyType, bool canOtherVerify, Action<KXResult>? handler)
    {
        KXInternal.SafeVerifyHandler = handler;
        KXInternal.Platform.SafeVerify(verifyType, canOtherVerify);
    }
}
