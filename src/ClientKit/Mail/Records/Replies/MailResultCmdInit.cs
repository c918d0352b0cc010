namespace Plugins.ORVKStageMailSDK;

/// <summary>The reply to "get-mail-time".</summary>
public class MailResultCmdInit : MailResult
{
    public MailCmdInitMailReceiveData? data;

    public MailResultCmdInit() => retCode = "";
}

public class MailCmdInitMailReceiveData
{
    /// <summary>By mail id. Null when the reply lacks the map, which is not the same as an empty mailbox.</summary>
    public Dictionary<string, MailSimpleInfo>? mailIdTimeMap;
}

public class MailSimpleInfo
{
    public long createTime;
    public long updateTime;
}
