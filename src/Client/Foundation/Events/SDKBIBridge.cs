using Engine.Application;

/// <summary>Forwards the update flow's analytics events to the registered senders. Without a sender they are dropped.</summary>
public static class SDKBIBridge
{
    public const string LaunchVersion = "LaunchVersion";
    public const string LaunchVersionRet = "LaunchVersionRet";
    public const string S_UpdateConfig = "S_UpdateConfig";
    public const string E_UpdateConfig_Suc = "E_UpdateConfig_Suc";
    public const string E_UpdateConfig_Fail = "E_UpdateConfig_Fail";
    public const string InitServerMainfest = "InitServerMainfest";
    public const string DownMainfestFailed = "DownMainfestFailed";
    public const string InitMainfestSunc = "InitMainfestSunc";
    public const string S_UpdateResource = "S_UpdateResource";
    public const string E_UpdateResource_Suc = "E_UpdateResource_Suc";
    public const string E_UpdateResource_Fail = "E_UpdateResource_Fail";
    public const string UpdateFullSuccess = "UpdateFullSuccess";
    public const string LaunchVersionRequest = "LaunchVersionRequest";
    public const string LaunchVersionBestRequest = "LaunchVersionBestRequest";
    public const string UseLocalLaunchVersion = "UseLocalLaunchVersion";
    public const string LaunchPingSuccess = "LaunchPingSuccess";
    public const string LaunchPingFailed = "LaunchPingFailed";
    public const string UpdateBaseUrlNull = "UpdateBaseUrlNull";
    public const string PingGoogleSuccess = "PingGoogleSuccess";
    public const string PingGoogleFail = "PingGoogleFail";

    static SDKBIBridge() => App.Ended += static () => (SendEventAction, SendBIEventAction) = (null, null);

    /// <summary>Receives an event's name and its parameters as JSON.</summary>
    public static Action<string, string>? SendEventAction { get; set; }

    public static Action<string, Dictionary<string, object?>?>? SendBIEventAction { get; set; }

    public static void SendEvent(string eventName, string eventParam = "") =>
        Callbacks.Run(SendEventAction, (eventName, eventParam), static (send, arguments) => send(arguments.eventName, arguments.eventParam));

    public static void SendBIEvent(string eventName, Dictionary<string, object?>? eventParam = null) =>
        Callbacks.Run(SendBIEventAction, (eventName, eventParam), static (send, arguments) => send(arguments.eventName, arguments.eventParam));
}
