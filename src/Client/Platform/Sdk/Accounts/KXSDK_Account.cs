using KXSDK.Account;
using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Interface;

/// <summary>Signs the player in and out. The outcome of each request goes to the account handler.</summary>
public static class KXSDK_Account
{
    public static void AddAccountHandler(this QuonSDK sdk, Action<AccountHandlerType, KXAccountResult>? handler) => KXInternal.AccountHandler = handler;

    public static void Login(this QuonSDK sdk, LoginType type) => KXInternal.Platform.Login(type);

    public static void LoginPassword(this QuonSDK sdk, string username, string pwd) => KXInternal.Platform.LoginPassword(username, pwd);

    public static void ResetAccount(this QuonSDK sdk) => KXInternal.Platform.ResetAccount();

    public static void SwitchAccount(this QuonSDK sdk, SocialType type, bool silent) => KXInternal.Platform.SwitchAccount(type, silent);

    public static void BindAccount(this QuonSDK sdk, SocialType type, bool silent) => KXInternal.Platform.BindAccount(type, silent);

    public static void UpdateBindAccount(this QuonSDK sdk, SocialType type) => KXInternal.Platform.UpdateBindAccount(type);

    public static void UnbindAccount(this QuonSDK sdk, SocialType type) => KXInternal.Platform.UnbindAccount(type);

    public static void DeleteAccount(this QuonSDK sdk) => KXInternal.Platform.DeleteAccount();

    /// <summary>Takes back a deletion.</summary>
    public static void RecoverAccount(this QuonSDK sdk) => KXInternal.Platform.RecoverAccount();

    public static void Logout(this QuonSDK sdk) => KXInternal.Platform.Logout();

    /// <summary>Shows the account's own pages. Nothing is answered.</summary>
    public static void UserCenter(this QuonSDK sdk) => KXInternal.Platform.UserCenter();

    /// <summary>Null before the first successful login.</summary>
    public static KXUser? GetCurrentUser(this QuonSDK sdk) => KXInternal.CurrentUser;

    /// <summary>Lets the player prove who he is.</summary>
    public static void SafeVerify(this QuonSDK sdk, VerifyType verifyType, bool canOtherVerify, Action<KXResult>? handler)
    {
        KXInternal.SafeVerifyHandler = handler;
        KXInternal.Platform.SafeVerify(verifyType, canOtherVerify);
    }
}
