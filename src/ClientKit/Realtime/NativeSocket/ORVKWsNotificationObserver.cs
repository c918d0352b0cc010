namespace Plugins.ORVKWsCommonSDK;

/// <summary>Receives the native websocket's messages and its login and close results.</summary>
public interface ORVKWsNotificationObserver
{
    void notifyWsMessage(string msg);
    void notifyLoginResult(string result);
    void notifyCloseResult(string result);
}
