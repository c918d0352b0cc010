namespace Plugins.ORVKStageMailSDK;

/// <summary>The in-flight marks of both mail clients. While an operation's mark is set, further calls of it are dropped.</summary>
public enum EnumWCBFlag
{
    WCBFlag_sendMailToPlayer = 0,
    WCBFlag_queryTopOrderMailListMarks = 1,
    WCBFlag_queryMailListBeforeTime = 2,
    WCBFlag_queryMailListBeforeTimeMarks = 3,
    WCBFlag_queryLockedMailList = 4,
    WCBFlag_queryMailDetailInfo = 5,
    WCBFlag_markAsRead = 6,
    WCBFlag_DeleteMail = 7,
    WCBFlag_lockMail = 8,
    WCBFlag_queryUnRewardMailCount = 9,
    WCBFlag_sendStatisticsMailToPlayer = 10,
    WCBFlag_StatisticsMailReply = 11,
    WCBFlag_UpdateMailOrder = 12,
    WCBFlag_GetMailStatisticInfo = 13,
    WCBFlag_CheckStatisticsTimeout = 14,
    WCBFlag_QueryMailList = 15,
    WCBFlag_DeleteMailIds = 16,
    WCBFlag_GetMailContent = 17,
    WCBFlag_GetMailData = 18,
    WCBFlag_QueryLockMailList = 19,
}
