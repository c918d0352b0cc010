namespace Plugins.ORVKStageMailSDK;

/// <summary>The local store's reply to "update-del-status".</summary>
public class MailResultCmdDeleteMailReceiveData : MailResult
{
    public MailCmdDeleteMailReceiveData? data;

    public MailResultCmdDeleteMailReceiveData() => retCode = "";
}

public class MailCmdDeleteMailReceiveData
{
    public List<string>? delSuccList;
}
