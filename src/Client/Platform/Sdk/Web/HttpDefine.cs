/*
 * Builds the request URLs in three steps: host, version path, endpoint. The host depends on
 * KXConfig.Env and, for accounts in production and sandbox, also on KXConfig.Region. Everything
 * except the path constants is computed on each access, so a changed environment, region or
 * setting applies to the next URL that is read, without a reset.
 */
using Engine.Application;
using KXSDK.Internal;

namespace KXSDK.Common;

/// <summary>The URLs of the account and redeem services. Hosts and keys come from the settings.</summary>
public static class HttpDefine
{
    /// <summary>
    /// Starts with a slash and is appended directly to the host, so configured hosts must not end
    /// with one.
    /// </summary>
    public const string APIPATH = "/api/v1";
    public const string RedeemAPIPath = "/api/v1";

    public static string ACCOUNT_BASE_URL => Settings.Text("Account.Host.Production", "https://account.quon.example");
    public static string ACCOUNT_BASE_SANDBOX_URL => Settings.Text("Account.Host.Sandbox", "https://sandbox.account.quon.example");
    public static string ACCOUNT_CN_BASE_URL => Settings.Text("Account.Host.CnProduction", "https://cn.account.quon.example");
    public static string ACCOUNT_CN_BASE_SENDBOX_URL => Settings.Text("Account.Host.CnSandbox", "https://sandbox.cn.account.quon.example");
    public static string ACCOUNT_BASE_DEV_URL => Settings.Text("Account.Host.Develop", "https://dev.account.quon.example");

    public static string RedeemProductUrl => Settings.Text("Redeem.Host.Production", "https://redeem.quon.example");
    public static string RedeemTestUrl => Settings.Text("Redeem.Host.Sandbox", "https://sandbox.redeem.quon.example");
    public static string RedeemDevUrl => Settings.Text("Redeem.Host.Develop", "https://dev.redeem.quon.example");
    /// <summary>
    /// The redeem service has no hosts of its own for the CN region; these three names lead to the
    /// same settings as the general ones.
    /// </summary>
    public static string RedeemProductCnUrl => RedeemProductUrl;
    public static string RedeemTestCnUrl => RedeemTestUrl;
    public static string RedeemDevCnUrl => RedeemDevUrl;

    public static string ACCOUIT_KEY => Settings.Text("Account.Key");
    public static string REDEEM_KEY => Settings.Text("Redeem.Key");

    /// <summary>
    /// In an unknown environment the base is null, which string concatenation treats as empty: this
    /// URL is then just "/guest". The other endpoints behave alike.
    /// </summary>
    public static string GuestUrl => GetAccountBaseUrl() + "/guest";
    public static string PwdLoginUrl => GetAccountBaseUrl() + "/password_login";
    public static string ResetUrl => GetAccountBaseUrl() + "/reset_guest";
    public static string TokenUrl => GetAccountBaseUrl() + "/token_login";
    public static string DeleteAccountUrl => GetAccountBaseUrl() + "/delete_account";
    public static string RevokeDeletionUrl => GetAccountBaseUrl() + "/revoke_deletion";
    public static string RedeemCodeUrl => GetRedeemBaseUrl() + "/use_redeem_code";

    /// <summary>Returns the account API's base URL for the configured environment and region, or null for an unknown environment.</summary>
    public static string? GetAccountBaseUrl()
    {
        bool isCn = KXConfig.Region == KXRegion.CN;
        // Region matters only for production and sandbox; development has one host for both. For
        // example, SANDBOX with region CN gives the CN sandbox host followed by "/api/v1".
        return KXConfig.Env switch
        {
            KXEnv.PRODUCTION => (isCn ? ACCOUNT_CN_BASE_URL : ACCOUNT_BASE_URL) + APIPATH,
            KXEnv.SANDBOX => (isCn ? ACCOUNT_CN_BASE_SENDBOX_URL : ACCOUNT_BASE_SANDBOX_URL) + APIPATH,
            KXEnv.DEVELOP => ACCOUNT_BASE_DEV_URL + APIPATH,
            _ => null,
        };
    }

    /// <summary>Returns the redeem API's base URL for the configured environment, or null for an unknown environment.</summary>
    public static string? GetRedeemBaseUrl() => KXConfig.Env switch
    {
        KXEnv.PRODUCTION => RedeemProductUrl + RedeemAPIPath,
        KXEnv.SANDBOX => RedeemTestUrl + RedeemAPIPath,
        KXEnv.DEVELOP => RedeemDevUrl + RedeemAPIPath,
        _ => null,
    };
}
