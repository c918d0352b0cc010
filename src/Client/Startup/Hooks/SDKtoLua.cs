/*
 * Passes calls for accounts, notifications and analytics on to the SDK instance, and dialog calls
 * to the launcher's dialog controller. Analytics events end in Trace, which swallows SDK failures,
 * but their parameters are parsed and merged before that, so bad JSON or a duplicate key throws to
 * the caller. The frame variants first merge in base parameters, which come from a hook in
 * Bridge_AOT. Network changes go through StageTools instead of the SDK, with the current listener
 * kept here for removal.
 */
using System.Text.Json;
using Engine.Application;
using KXSDK;
using KXSDK.Account;
using KXSDK.Interface;
using Open.Tools;
using QUON.Common;

/// <summary>The game code's facade for the platform SDK and the launcher's dialogs. Also sends the startup's analytics events.</summary>
public static class SDKtoLua
{
    /// <summary>What <see cref="GetSDKVersionJson"/> returns; null unless the game sets it.</summary>
    public static string? SDKDetailString;

    private static bool isBiEnable = true;
    /// <summary>
    /// The wrapper that was last given to StageTools. It is kept because removal needs that same
    /// delegate, not the game's own callback.
    /// </summary>
    private static Action<bool, KXNetWorkType>? currentCallback;

    static SDKtoLua() => App.Ended += static () =>
    {
        isBiEnable = true;
        currentCallback = null;
        SDKDetailString = null;
    };

    /// <summary>
    /// Looked up at each use, so this class holds no reference to an SDK object.
    /// </summary>
    private static QuonSDK Sdk => QuonSDK.Instance;

    public static void SentBIEvent(string actionId, Dictionary<string, object?>? json = null)
    {
        if (isBiEnable)
            Trace(KXReportType.BI, actionId, json);
    }

    /// <summary>Sends an event to all analytics services. Throws if <paramref name="json"/> is neither empty nor a JSON object.</summary>
    public static void SentEvent(string actionId, string? json = null)
    {
        if (!isBiEnable)
            return;
        // Parsed once, before the first send and outside the try block of Trace: malformed text
        // throws to the caller, and no service has received the event by then. The three services
        // share this one dictionary.
        Dictionary<string, object?> parameters = _GetDict(json);
        Trace(KXReportType.BI, actionId, parameters);
        Trace(KXReportType.Facebook, actionId, parameters);
        Trace(KXReportType.Firebase, actionId, parameters);
    }

    /// <summary>
    /// Unlike SendFrameBIEvent, this adds no base parameters.
    /// </summary>
    public static void SendFrameClickBIEvent(string actionId, Dictionary<string, object?>? json) => SentBIEvent(actionId, json);

    /// <summary>Sends a BI event together with the game's base parameters.</summary>
    public static void SendFrameBIEvent(string actionId, Dictionary<string, object?>? json)
    {
        // The merge runs only if events are enabled, and outside the try block of Trace, so its
        // exceptions reach the caller.
        if (isBiEnable)
            Trace(KXReportType.BI, actionId, GetFrameBIBaseParms(json));
    }

    public static void SendFrameBIEvent(string strEvent, string key, object? value) =>
        SendFrameBIEvent(strEvent, new Dictionary<string, object?> { { key, value } });

    /// <summary>
    /// The two keys must differ, because the initializer uses Add, which throws on a repeated key.
    /// </summary>
    public static void SendFrameBIEvent(string strEvent, string key1, object? value1, string key2, object? value2) =>
        SendFrameBIEvent(strEvent, new Dictionary<string, object?> { { key1, value1 }, { key2, value2 } });

    /// <summary>Merges the given parameters into the game's base parameters. Throws on a duplicate key.</summary>
    public static Dictionary<string, object?>? GetFrameBIBaseParms(Dictionary<string, object?>? json)
    {
        // Until the game has set the hook, an event carries just its own parameters: the caller's
        // dictionary is returned as it is, and null stays null.
        if (Bridge_AOT.GetBIBaseParamFunc == null)
            return json;
        Dictionary<string, object?> parameters = _GetDict(Bridge_AOT.GetBIBaseParamFunc());
        // The entries go into the freshly parsed dictionary, so the caller's one stays unchanged.
        // If the base has "level" and the event adds "level" too, Add throws instead of
        // overwriting the base value.
        foreach (var (key, value) in json ?? [])
            parameters.Add(key, value);
        return parameters;
    }

    /// <summary>
    /// Null or empty text gives a new, empty dictionary, so that callers can add to the result
    /// without a null check. If the reader returns null for other text, this throws.
    /// </summary>
    public static Dictionary<string, object?> _GetDict(string? json)
    {
        if (string.IsNullOrEmpty(json))
            return [];
        return Json.ReadReceived<Dictionary<string, object?>>(json, JsonStyle.Members) ?? throw new JsonException("The parameters of an event are a JSON object.");
    }

    public static void Login(LoginType type)
    {
        // Sent before the SDK is called, so it counts attempts to log in, whatever their outcome.
        // A failure to send it is caught in Trace and doesn't prevent the login.
        SentBIEvent(BIEvent.KXSDKLogin);
        Sdk.Login(type);
    }

    public static void SwitchAccount(SocialType type, bool silent) => Sdk.SwitchAccount(type, silent);

    public static void BindAccount(SocialType type, bool silent) => Sdk.BindAccount(type, silent);

    public static void UnBindAccount(SocialType type) => Sdk.UnbindAccount(type);

    public static void UnbindAccount(SocialType type) => Sdk.UnbindAccount(type);

    public static void UpdateBindAccount(SocialType type) => Sdk.UpdateBindAccount(type);

    public static void DeleteAccount() => Sdk.DeleteAccount();

    public static void RecoverAccount() => Sdk.RecoverAccount();

    public static void ResetAccount() => Sdk.ResetAccount();

    public static void EnterGame(KXPlayer player) => Sdk.EnterGame(player);

    /// <summary>
    /// A missing user counts as not bound.
    /// </summary>
    public static bool IsBind(KXUser? user, SocialType type) => user != null && user.IsBound(type);

    public static KXPackageInfo? GetPackageInfo() => Sdk.GetPackageInfo();

    public static void IfHasPushAuthorize(Action<bool>? resultCallBack)
    {
        // Without a callback nobody would receive the answer, so the SDK isn't asked.
        if (resultCallBack != null)
            Sdk.Authorized(KXAuthorizationType.Notification, resultCallBack);
    }

    /// <summary>Requests the permission for notifications, unless it is granted already.</summary>
    public static void Authorized() => Sdk.Authorized(KXAuthorizationType.Notification, static allowed =>
    {
        // The request starts from the callback of the check, so it waits for that answer. Its own
        // result is not reported, as it gets no callback.
        if (!allowed)
            Sdk.RequestAuthorization(KXAuthorizationType.Notification, null);
    });

    public static void RequestAuthorization(KXAuthorizationType type, Action<bool>? resultCallBack) => Sdk.RequestAuthorization(type, resultCallBack);

    /// <summary>Schedules a test notification and logs those that arrive.</summary>
    public static void SendLocalNotification()
    {
        Log.Error("发送本地推送");
        Sdk.SendLocalNotification(new KXNotification
        {
            Id = 100,
            Title = "push title",
            Subtitle = "push subtitle",
            Body = "message body",
            Data = """{"data" : "push data"}""",
            Sound = "",
            Style = NotificationStyle.System,
            DelayMs = 3000,
            IntervalMs = 10000,
        });
        AddRecvNotificationHandler();
    }

    public static void AddRecvNotificationHandler() =>
        Sdk.AddRecvNotificationHandler(static notification => Log.Error($"处理收到的推送消息数据：{notification.Data}标题：{notification.Title}"));

    // The token is masked: it is enough to send push messages to this device.
    public static void AddPushDeviceTokenHandler() =>
        Sdk.AddPushDeviceTokenHandler(static token => Log.Error($"设置推送DeviceToken的回调：{(string.IsNullOrEmpty(token) ? "" : "***")}"));

    public static void ClearAllNotifications()
    {
        Log.Error("清除推送");
        Sdk.ClearAllNotifications();
    }

    public static void CancelPendingNotifications(int[] ids) => Sdk.CancelPendingNotifications(ids);

    public static void CancelAllPendingNotifications() => Sdk.CancelAllPendingNotifications();

    public static void PushDeviceAttrs() { }

    /// <summary>
    /// Invokes the callback on each network change, with the connection state and the network type.
    /// <see cref="RemoveNetworkListener"/> removes only the most recently added one.
    /// </summary>
    public static void AddNetworkListener(Action<bool, int>? callback)
    {
        // Wraps the callback to turn the network type into a plain number. A null callback still
        // registers the wrapper, which then just logs. If the callback throws, the log line is
        // skipped.
        currentCallback = (connected, type) =>
        {
            callback?.Invoke(connected, (int)type);
            Log.Info($"NetWork Callback invoked successfully.{connected}");
        };
        StageTools.AddNetworkListener(currentCallback);
    }

    public static void RemoveNetworkListener()
    {
        if (currentCallback == null)
            return;
        StageTools.RemoveNetworkListener(currentCallback);
        // Forgetting the wrapper makes a second removal do nothing.
        currentCallback = null;
    }

    public static ServerInfo GetServerInfo() => GameVersion.GetLoginServerInfo();

    public static void ShowSingleBtnDialog(string msg, string title, string btnName, Action? action)
    {
        // If there is no dialog, nothing is shown and the action is not run, so a caller must not
        // rely on getting an answer. The two- and three-button versions behave the same way.
        if (UpdateDialogController.Instance is not { } dialog)
            return;
        dialog.ShowDialog(msg, btnName, action);
        dialog.SetTitle(title);
    }

    public static void ShowTwoBtnDialog(string msg, string title, string lBtnName, string rBtnName, Action? lAction, Action? rAction)
    {
        if (UpdateDialogController.Instance is not { } dialog)
            return;
        dialog.ShowDialog(msg, lBtnName, rBtnName, lAction, rAction);
        dialog.SetTitle(title);
    }

    /// <summary>
    /// Names and actions are both passed from left to right, so the two orders must be kept in
    /// step.
    /// </summary>
    public static void ShowThreeBtnDialog(string msg, string title, string lBtnName, string mBtnName, string rBtnName,
        Action? lAction, Action? mAction, Action? rAction)
    {
        if (UpdateDialogController.Instance is not { } dialog)
            return;
        dialog.ShowDialog(msg, lBtnName, mBtnName, rBtnName, lAction, mAction, rAction);
        dialog.SetTitle(title);
    }

    public static string? GetSDKVersionJson() => SDKDetailString;

    /// <summary>Sends an event. A failure is only logged: the start-up must not depend on analytics.</summary>
    private static void Trace(KXReportType type, string actionId, Dictionary<string, object?>? parameters)
    {
        // Each call has its own try block, so if one service fails, SentEvent still goes on to the
        // next. Getting the SDK instance is inside it too, so a failure there is also just logged.
        try
        {
            Sdk.TraceEvent(type, actionId, parameters);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}
