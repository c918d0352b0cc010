namespace Plugins.ORVKStageMailSDK;

/// <summary>The reply to a command that asks for a list of mails.</summary>
public class MailResultNewList : MailResult
{
    public int order;
    public MailCmdGetMailListReceiveData? data;

    public MailResultNewList() => retCode = "";
}

public class MailCmdGetMailListReceiveData
{
    public List<ORVKMailData>? mailList;
}
