using Engine.Application;

namespace Plugins.ORVKStageMailSDK;

/// <summary>The mail SDK's version and the names that the mail service's protocol fixes.</summary>
public static class ORVKSDKConstant
{
    public const string VERSION = "v2.0.138-fix3";

    public const string LOGIN_CMD = "cmd.login";
    public const string LOGIN_SUCCESS = "login.success";
    public const string LOGIN_FAILED = "login.failed";
    public const string LOGIN_ANOTHER = "another.login";

    public const string MAIL_UPDATE_EVENT = "mail-update";
    public const string MAIL_NEW_EVENT = "mail-new";
    public const string MAIL_GLOBAL = "mail-global";
    public const string MAIL_REDPOINTCOUNT = "redPointCount";
    public const string WS_OPEN = "ws-open";

    public const string CMD_GET_MAIL_Init = "get-mail-init";
    public const string CMD_GET_MAIL_TIME = "get-mail-time";
    public const string CMD_UPDATE_MAIL_ORDER = "update-order-value";
    public const string CMD_SEND_STATISTICS_MAIL = "send-statistic-mail";
    public const string CMD_REPLY_STATISTICS_MAIL = "reply-statistic-mail";
    public const string CMD_GET_STATISTICS_INFO = "get-statistic-info";
    public const string CMD_GET_UPDATED_MAIL_LIST = "get-updated-mail-list";
    public const string CMD_GET_MAIL_CONTENT = "get-mail-content";
    public const string CMD_UPDATE_DELETE_STATUS = "update-del-status";
    public const string CMD_UPDATE_LOCK_STATUS = "update-lock-status";
    public const string CMD_UPDATE_READ_STATUS = "update-read-status";
    public const string CMD_GET_MAIL = "get-mail";
    public const string CMD_SEND_USER_MAIL = "send-user-mail";
    public const string GET_RED_POINT = "get-red-point";
    public const string GET_MAIL_PAGING = "get-mail-paging";
    public const string DELETE_HAS_READ = "delete-has-read";
    public const string GET_LOCK_MAILLIST = "get-mail-lock";

    public const string RETURN_CODE_SUCCESS = "succ";

    public const int READ_STATUS_UNREAD = 0;
    public const int READ_STATUS_READ = 1;

    /// <summary>The build id, 40 hexadecimal digits, from the setting "Mail.Build".</summary>
    public static string SHA_CODE => Settings.Text("Mail.Build", new string('0', 40));
}
