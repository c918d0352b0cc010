using Engine.Application;

namespace QUON.HotUpdate;

/// <summary>Forwards analytics events to a registered sender; without one they are dropped.</summary>
public static class BIService
{
    private static Action<string, Dictionary<string, object?>?>? sendBIEvent;

    static BIService() => App.Ended += static () => sendBIEvent = null;

    public static void OnBIEvent(Action<string, Dictionary<string, object?>?>? action) => sendBIEvent = action;

    public static void SendBIEvent(string eventId, Dictionary<string, object?>? param) =>
        Callbacks.Run(sendBIEvent, (eventId, param), static (send, arguments) => send(arguments.eventId, arguments.param));
}
