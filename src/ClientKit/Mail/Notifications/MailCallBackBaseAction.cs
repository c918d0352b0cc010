namespace Plugins.ORVKStageMailSDK;

/// <summary>A notification for a JSON observer. One whose name matches no observer method is dropped at delivery, with a warning.</summary>
public sealed class MailCallBackBaseAction(string functionName, string json, ORVKMailNotificationJsonObserver? observer) : IMailNotification
{
    public string funName = functionName;
    public string param = json;
    public ORVKMailNotificationJsonObserver? observer = observer;

    public void Notify()
    {
        if (observer == null)
        {
            ORVKMailSDKLog.Log("MailCallBackBaseAction->Notify() : observer is null");
            return;
        }

        ORVKMailSDKLog.Log($"MailCallBackBaseAction->Notify() funName:{funName} param:{param}");
        ObserverMethods.Find(funName)?.WithJson(observer, param);
    }
}
