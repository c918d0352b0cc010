namespace Plugins.ORVKWsCommonSDK;

/// <summary>Hears what the native websocket has to tell.</summary>
public interface ORVKWsNotificationObserver
{
    void notifyWsMessage(string msg);
    void notifyLoginResult(string result);
    void notifyCloseResult(string result);
}
