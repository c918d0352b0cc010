namespace Plugins.ORVKStageMailSDK;

/// <summary>A result that waits in the notification queue.</summary>
public interface IMailNotification
{
    /// <summary>Delivers it to its observer.</summary>
    void Notify();
}
