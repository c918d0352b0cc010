using Engine.Application;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKWsCommonSDK;
using Tidewell;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>
/// The client's realtime session: a signed websocket connection to the gateway that reconnects automatically and dispatches incoming
/// frames to the registered handlers. Call it on the main thread; all callbacks run there too.
/// </summary>
public partial class SessionManager : ORVKWsNotificationObserver
{
    private const string TAG = "SessionManager";
    private const float HEART_BEAT_INTERVAL = 20;

    private static SessionManager? instance;

    private WebSocket? activeSessionsNew;
    private Action? onConnecteds;
    private Action? onReConnected;
    private Action? onConnectFails;
    private Action? onConnectCloses;
    private Action? onLoggedIn;
    private string userID = "";
    private float lastHeartBeat;

    static SessionManager() => App.Ended += static () =>
    {
        instance?.activeSessionsNew?.Abandon();
        instance?.activeSessionsNew?.SocketDispose();
        instance = null;
    };

    internal SessionManager()
    {
    }

    public static SessionManager Instance => instance ??= new SessionManager();

    /// <summary>The signed query string, created by <see cref="Connect"/> and reused for every reconnect.</summary>
    internal string connectParam { get; private set; } = "";

    /// <summary>
    /// Connects to the gateway, replacing another user's connection. If this user's connection is already open, <paramref name="onConnected"/>
    /// and <paramref name="onLoggedIn"/> are invoked at once. A failed or lost connection is retried every 5 seconds; only a close frame from
    /// the server, or 5 seconds without an answer to the client's own, ends the session, invokes <paramref name="onConnectClose"/> and clears
    /// the callbacks. <paramref name="sync"/> is ignored.
    /// </summary>
    public void Connect(SynchronizationContext? sync, string appId, string userId, int serverId,
        Action? onConnected, Action? onReConnected, Action? onConnectFail, Action? onConnectClose, Action? onLoggedIn)
    {
        if (!MainThread.IsCurrent)
        {
            ORVKWebsocketSDKLog.Error(TAG, "Connect,must be call in main thread!");
            return;
        }

        // The close was meant for the earlier session, whose server may never answer it.
        if (activeSessionsNew is { IsClosing: true } closing)
            End(closing);
        RegisterWebsockecEvent(onConnected, onReConnected, onConnectFail, onConnectClose, onLoggedIn);
        string address = GetNetConfigConnectUrl("Connect");
        if (activeSessionsNew is { } existing)
        {
            if (userID == userId)
            {
                ReportState(existing, onConnected, onLoggedIn);
                return;
            }

            ORVKWebsocketSDKLog.Error(TAG, "登陆账号不一致！并且未执行close操作。关闭之前连接，并新建连接。");
            Drop(existing);
        }

        var connection = new WebSocket(this);
        activeSessionsNew = connection;
        userID = userId;
        SdkVersion version = CommonDataSDK.GetSDKVersion();
        connectParam = CreatUrlParams(appId, userId, serverId, version.commonSdkVersion, version.chatSdkVersion, version.mailSdkVersion);
        ORVKStageWebSocketHolder.CreateHolder();
        Listen(connection);
        connection.ConnectAsync(address);
    }

    /// <summary>
    /// Queues a UTF-8 text frame and returns at once; delivery is not confirmed. Null, or text sent while the connection isn't open, is dropped.
    /// A send error invokes the onConnectFail callback of <see cref="Connect"/>.
    /// </summary>
    public void SendAsync(string? data)
    {
        ORVKWebsocketSDKLog.Log(TAG, $"SendAsync:{GetNetConfigConnectUrl("SendAsync")},\n {Secrets.Mask(data)}");
        if (useNativeSocket)
            return;
        if (activeSessionsNew is { } connection)
            connection.SendAsync(data);
        else
            ORVKWebsocketSDKLog.Error(TAG, "Session isNull!");
    }

    /// <summary>
    /// Queues a binary frame and returns at once; delivery is not confirmed. The array is not copied, so don't modify it afterwards.
    /// Null, or data sent while the connection isn't open, is dropped with a logged error. A send error invokes the onConnectFail callback.
    /// </summary>
    public void SendAsync(byte[]? data)
    {
        if (useNativeSocket)
            return;
        // Only for the line that it logs.
        GetNetConfigConnectUrl("SendAsync");
        if (activeSessionsNew is not { } connection)
            ORVKWebsocketSDKLog.Error(TAG, "Session isNull!");
        else if (connection.HasSocket && !connection.isOpening)
            ORVKWebsocketSDKLog.Error(TAG, "Session is close! state = " + connection.State);

        if (activeSessionsNew?.SendAsync(data) != true)
            ORVKWebsocketSDKLog.Error(TAG, "Session isNull or session is closed!");
    }

    /// <summary>Dispatches the queued connection events and sends a heartbeat when one is due. Called automatically every frame.</summary>
    public void Update()
    {
        activeSessionsNew?.UpdateConnection();
        UpdateHeartBeatV2();
    }

    public void Destroy() => ORVKWebsocketSDKLog.Log(TAG, "Logic Destroy,not really destroy");

    public void LoginSuccess() => Callbacks.Run(ref onLoggedIn);

    public string DebugValidSession() => activeSessionsNew is { } connection ? "validSessions:" + connection.Address : "no validSessions";

    public string GetNetConfigConnectUrl(string callName)
    {
        string address = DomainConfigV2.GET_WEBSOCKET_URL;
        ORVKWebsocketSDKLog.Log(TAG, $"{callName}use netConfig url. url:{address}");
        return address;
    }

    public string CreatUrlParams(string appId, string userId, int serverId, int commonSdkVersion, int chatSdkVersion, int mailSdkVersion)
    {
        long time = TimeHelper.ClientTimeNow();
        string? sign = EncryptHelper.stringMD5(EncryptHelper.stringMD5(appId + userId) + time);
        string platform = App.Platform switch
        {
            Platform.MacOs => "iOS",
            Platform.Linux => "Linux",
            _ => "Windows",
        };
        string query = $"?app-id={appId}&user-id={userId}&server-id={serverId}&sign-time={time}&sign={sign}"
            + $"&platform={platform}&device-name={Environment.MachineName}&device-type=PC"
            + $"&net-sdk-version={commonSdkVersion}&chat-sdk-version={chatSdkVersion}&mail-sdk-version={mailSdkVersion}";
        ORVKWebsocketSDKLog.Log(TAG, "connect param : " + query);
        return query;
    }

    /// <summary>Unpacks a protobuf payload. If it is null, malformed or of another type, logs an error, leaves the result as is and returns false.</summary>
    public static bool Any2Object<T>(Any? anyData, ref T result) where T : IMessage, new()
    {
        try
        {
            if (anyData!.TryUnpack(out T unpacked))
            {
                result = unpacked;
                return true;
            }

            ORVKWebsocketSDKLog.Error("Any2Object-----anyData unpack T error.");
        }
        catch (Exception e)
        {
            ORVKWebsocketSDKLog.Error($"Any2Object-----anyData unpack error : {e}");
        }

        return false;
    }

    private void ReportState(WebSocket connection, Action? onConnected, Action? onLoggedIn)
    {
        if (connection is { isOpening: true, HasRaisedOpen: true })
        {
            ORVKWebsocketSDKLog.Log(TAG, "websocket is connected");
            Report(ref onConnected, connection);
            Report(ref onLoggedIn, connection);
        }
        else if (connection.isOpening || connection.isConnectting)
        {
            ORVKWebsocketSDKLog.Log(TAG, "websocket connect : state is Connectting,plase wait.");
        }
        else
        {
            ORVKWebsocketSDKLog.Error(TAG, "websocket connect err : socket state = " + connection.State);
        }
    }

    /// <summary>Invokes callbacks until one of them replaces or ends the connection.</summary>
    private void Report(ref Action? callbacks, WebSocket connection) =>
        Callbacks.Run(ref callbacks, (self: this, connection), static (callback, state) =>
        {
            if (state.self.activeSessionsNew == state.connection)
                callback();
        });

    private void RegisterWebsockecEvent(Action? onConnected, Action? onReConnected, Action? onConnectFail, Action? onConnectClose, Action? onLoggedIn)
    {
        Merge(ref onConnecteds, onConnected);
        Merge(ref this.onReConnected, onReConnected);
        Merge(ref onConnectFails, onConnectFail);
        Merge(ref onConnectCloses, onConnectClose);
        Merge(ref this.onLoggedIn, onLoggedIn);
    }

    private static void Merge(ref Action? list, Action? callback)
    {
        list -= callback;
        list += callback;
    }

    private void Listen(WebSocket connection)
    {
        StopListening(connection);
        connection.OnOpen += OnOpen;
        connection.OnMessage += OnMessage;
        connection.OnClose += OnClose;
        connection.OnError += OnError;
    }

    private void StopListening(WebSocket connection)
    {
        connection.OnOpen -= OnOpen;
        connection.OnMessage -= OnMessage;
        connection.OnClose -= OnClose;
        connection.OnError -= OnError;
    }

    // The old connection's pending events must not reach the next session.
    private void Drop(WebSocket connection)
    {
        StopListening(connection);
        connection.Abandon();
        activeSessionsNew = null;
    }

    private void OnOpen(object? sender, OpenEventArgs record)
    {
        if (activeSessionsNew is not { } connection)
            return;
        if (connection.IsReconnected)
        {
            Report(ref onReConnected, connection);
            return;
        }

        ORVKWebsocketSDKLog.Log(TAG, $"webSocket:{connection},openEventArgs:{record}");
        Report(ref onConnecteds, connection);
    }

    private void OnError(object? sender, ErrorEventArgs record)
    {
        ORVKWebsocketSDKLog.Error(TAG, "websocket err : " + record.Message);
        if (activeSessionsNew is { } connection)
            Report(ref onConnectFails, connection);
    }

    private void OnClose(object? sender, CloseEventArgs? record)
    {
        ORVKWebsocketSDKLog.Log(TAG, "webSocket onmessage: OnClose !=======================");
        if (record == null)
        {
            ORVKWebsocketSDKLog.Error(TAG, "websocket on close err: sender is not socket");
            return;
        }

        if (activeSessionsNew is not { } connection)
            return;
        if (!connection.IsForceClose)
        {
            connection.TryReconnect();
            return;
        }

        End(connection);
        ORVKWebsocketSDKLog.Log(TAG, "webSocket onmessage: OnClose 不触发重连!=======================");
    }

    /// <summary>Ends the session for good. Its close callbacks may start the next one.</summary>
    private void End(WebSocket connection)
    {
        Action? closes = onConnectCloses;
        ClearData();
        Drop(connection);
        Callbacks.Run(closes);
    }

    private void ClearData()
    {
        onConnecteds = onReConnected = onConnectFails = onConnectCloses = onLoggedIn = null;
        userID = "";
    }

    private void UpdateHeartBeatV2()
    {
        float now = Time.UnscaledNow;
        if (now - lastHeartBeat <= HEART_BEAT_INTERVAL)
            return;
        lastHeartBeat = now;
        if (activeSessionsNew is { isOpening: true } connection)
            connection.SendAsync(new PvData { RequestId = Guid.NewGuid().ToString(), Module = "net", Type = -1 }.ToByteArray());
    }
}
