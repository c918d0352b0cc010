/*
 * Names the numbers that KXResult.Code can be compared with. KXResult.IsSuccess is true for
 * Success alone, so every other value here counts as a failure. The codes are grouped in numeric
 * ranges by subject, for example 11001 to 11015 for accounts and 14201 to 14208 for gift codes. As
 * constants, they are compiled into the assemblies that use them, which must be rebuilt when a
 * value changes.
 */
namespace KXSDK.Common;

/// <summary>The values of <see cref="KXResult.Code"/>.</summary>
public static class KXCode
{
    /// <summary>
    /// Also the default of an int, so a KXResult whose Code was never set reports success.
    /// KXResult&lt;T&gt; additionally needs data: code 0 with null Data is not a success there.
    /// </summary>
    public const int Success = 0;
    public const int SystemDefaultError = -1;

    public const int NET_Error = 10000;
    public const int SYSTEM_ERROR = 10001;
    public const int PARAMETER_ERROR = 10002;
    public const int Init_Miss = 10003;
    public const int Editor_Disable = 10004;
    public const int Unknown = 10005;
    public const int SIGNATURE_ERROR = 10006;
    public const int DATABASE_ERROR = 10007;
    public const int TOKEN_EXPIRED = 10008;
    public const int GAME_NOT_EXIST = 10009;
    public const int USER_NOT_EXIST = 10010;
    public const int CHANNEL_NOT_SUPPORT = 10011;
    public const int PRIVACY_DISAGRRE = 10012;
    public const int METHOD_UNSPPORT = 10013;
    public const int NOT_LOGGED_IN = 10014;
    public const int UNSPPORT_TYPE = 10015;
    /// <summary>
    /// Stands apart from the run 10000 to 10015 above, so a range check on that run misses it.
    /// </summary>
    public const int GPS_VERSION_LOWER = 50010;

    // Accounts.
    public const int NO_DEVICE_ID = 11001;
    public const int SOCIAL_TYPE_NOT_SUPPORT = 11002;
    public const int SOCIAL_NOT_BIND_USER = 11003;
    public const int REPEAT_BIND_SAME_SOCIAL = 11004;
    public const int USER_NOT_BOUND = 11005;
    public const int BIND_OTHER_SOCIAL = 11006;
    public const int SOCIAL_BIND_OTHER = 11007;
    public const int SOCIAL_CONFIG_ERROR = 11008;
    public const int VERIFY_SOCIAL_FAILED = 11009;
    public const int SOCIAL_AUTH_NOT_MATCH = 11010;
    public const int ACCOUNT_DELETING = 11011;
    public const int ACCOUNT_ONLY_ONE_SOCIAL = 11012;
    public const int ACCOUNT_DELETE_LIMIT = 11013;
    /// <summary>
    /// The run skips 11014, so don't derive a code from its position in the list.
    /// </summary>
    public const int ACCOUNT_SIMULATOR_NOT_CREATE_ACCOUNT = 11015;

    // Gift codes.
    public const int REDEEM_SERVER_REDEEM_CODE_NOT_EXIST = 14201;
    public const int REDEEM_SERVER_REDEEM_CODE_INVALID = 14202;
    public const int REDEEM_SERVER_REDEEM_CODE_LIMIT = 14203;
    public const int REDEEM_SERVER_PLAYER_REDEEM_LIMIT = 14204;
    public const int REDEEM_SERVER_CHANNEL_NOT_MATCH = 14205;
    public const int REDEEM_SERVER_NOT_MATCH = 14206;
    public const int REDEEM_SERVER_LEVEL_NOT_MATCH = 14207;
    public const int REDEEM_SERVER_GET_PLAYER_INFO_FAIL = 14208;

    // Social services on the device.
    public const int SOCIAL_NOT_INITIALIZE = 51000;
    public const int SOCIAL_AUTH_FAILED = 51001;
    /// <summary>
    /// Cancelling isn't a success either; compare Code with this value to tell it from
    /// SOCIAL_AUTH_FAILED.
    /// </summary>
    public const int SOCIAL_AUTH_CANCEL = 51002;
    public const int SOCIAL_NOT_AUTH = 51003;
    public const int SOCIAL_TOKEN_INVALID = 51004;
    public const int SOCIAL_OPERATE_FAILED = 51005;
    public const int SOCIAL_OPERATE_CANCEL = 51006;
    public const int SOCIAL_GET_FRIENDS_FAILED = 51007;
    public const int SOCIAL_NOT_PERMISSION = 51008;
    public const int SOCIAL_APP_NOT_INSTALL = 51009;

    // Ads.
    public const int AD_CREATE_ERROR = 61001;
    public const int AD_IS_SHOWING = 61002;
}
