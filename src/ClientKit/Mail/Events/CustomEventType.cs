namespace Plugins.ORVKStageMailSDK;

/// <summary>The event names dispatched through <see cref="CustomEventManager"/>.</summary>
public static class CustomEventType
{
    public const string OnNotifyGameMailTypeList = "OnNotifyGameMailTypeList";
    public const string OnNotifyGameMailListBeforeTime = "OnNotifyGameMailListBeforeTime";
    public const string OnNotifyGameMailListBeforeTimeMarks = "OnNotifyGameMailListBeforeTimeMarks";
    public const string OnNotifyGameTopOrderMailListMarks = "OnNotifyGameTopOrderMailListMarks";
    public const string OnNotifyLockedMailList = "OnNotifyLockedMailList";
    public const string OnNotifyMailUpdate = "OnNotifyMailUpdate";
    public const string OnNotifyGameMailDetailInfo = "OnNotifyGameMailDetailInfo";
    public const string OnNotifyGameSendMail = "OnNotifyGameSendMail";
    public const string OnNotifyGameResetTimeMarks = "OnNotifyGameResetTimeMarks";
    public const string OnNotifyGameDeleteMail = "OnNotifyGameDeleteMail";
    public const string OnNotifyGameMarkAsRead = "OnNotifyGameMarkAsRead";
    public const string OnNotifyUnRewardMailCount = "OnNotifyUnRewardMailCount";
    public const string OnNotifyModifyUserdata = "OnNotifyModifyUserdata";
    public const string OnNotifyGameMailStatisticsMessage = "OnNotifyGameMailStatisticsMessage";
    public const string RefreshMailListUI = "RefreshMailListUI";
    public const string RefreshMailTypeUI = "RefreshMailTypeUI";
    public const string RefreshMailDetaiUI = "RefreshMailDetaiUI";
    public const string OnTifySDKInitFinish = "ontifySDKInitFinish";
    public const string OnRedPointCount = "onRedPointCount";
    public const string OnQueryMailListResult = "onQueryMailListResult";
    public const string OnNotifyGameDeleteIdsMail = "OnNotifyGameDeleteIdsMail";
    public const string OnGetMailContent = "OnGetMailContent";
    public const string OnLockMailResult = "onLockMailResult";
    public const string OnQueryMailListLockResult = "onQueryMailListLockResult";
    public const string OnNotifyErrorLog = "OnNotifyErrorLog";
}
