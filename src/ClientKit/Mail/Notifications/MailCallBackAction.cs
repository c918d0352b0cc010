namespace Plugins.ORVKStageMailSDK;

/// <summary>A notification for a typed observer. One whose name matches no observer method is dropped at delivery, with a warning.</summary>
public sealed class MailCallBackAction(string functionName, object? data, ORVKMailNotificationObserver? observer) : IMailNotification
{
    public string funName = functionName;
    public object? param = data;
    public ORVKMailNotificationObserver? observer = observer;

    public void Notify()
    {
        if (observer == null)
        {
            ORVKMailSDKLog.Log("MailCallBackAction.Notify observer is null.");
            return;
        }

        ORVKMailSDKLog.Log($"MailCallBackAction->Notify() funName:{funName} param:{param}");
        ObserverMethods.Find(funName)?.WithRecord(observer, param);
    }
}
