namespace Plugins.ORVKStageMailSDK;

/// <summary>The reply to "get-mail-content": contents under the ids that were asked for.</summary>
public class MailResultContent : MailResult
{
    public Dictionary<string, string>? data;

    public MailResultContent() => retCode = "";
}
