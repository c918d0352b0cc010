namespace Plugins.ORVKStageMailSDK;

/// <summary>The local store's reply to "update-read-status".</summary>
public class MailResultCmdMarkAsReadReceiveData : MailResult
{
    public MailCmdMarkAsReadReceiveData? data;

    public MailResultCmdMarkAsReadReceiveData() => retCode = "";
}

public class MailCmdMarkAsReadReceiveData
{
    /// <summary>Filled by the local store, not by the service.</summary>
    public List<ORVKMailData>? list;
}
