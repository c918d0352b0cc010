namespace Plugins.ORVKStageMailSDK;

/// <summary>The reply to "get-mail-init": mails by mail id.</summary>
public class MailResultInitLsit : MailResult
{
    public Dictionary<string, ORVKMailData>? data;

    public MailResultInitLsit() => retCode = "";
}
