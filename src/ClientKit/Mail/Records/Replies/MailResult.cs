namespace Plugins.ORVKStageMailSDK;

/// <summary>A reply of the mail service.</summary>
public class MailResult
{
    /// <summary>"succ" on success.</summary>
    public string? retCode;
}
