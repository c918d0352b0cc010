using Engine.Application;
using Tidewell;

namespace Plugins.ORVKStageWebSocketSDK;

// Handler registration and dispatch. Text handlers are keyed by gateway URL; binary handlers are not.
public partial class SessionManager
{
    private readonly Dictionary<string, HandlerSet<IMessageHandler>> messageHandlers = [];
    private readonly HandlerSet<IMessageHandlerProto> messagePBHandlers = new();
    private readonly HandlerSet<IMessageHandler> cachedHandlers = new();
    // Uses the native websocket instead of the managed one. Only tests set it.
    internal bool useNativeSocket = false;

    /// <summary>Registers a handler for text frames from the gateway at <paramref name="url"/> and returns it. A null handler is logged as an error.</summary>
    public IMessageHandler? RegisterHandler(string? url, IMessageHandler? handler)
    {
        if (handler == null)
        {
            ORVKWebsocketSDKLog.Error(TAG, "RegisterHandler,hander isNull");
            return null;
        }

        cachedHandlers.Add(handler);
        if (useNativeSocket)
            return handler;
        string line = Describe("RegisterHandler", url, handler);
        ORVKWebsocketSDKLog.Log(TAG, line);
        if (!messageHandlers.TryGetValue(url ?? "", out HandlerSet<IMessageHandler>? handlers))
            messageHandlers[url ?? ""] = handlers = new HandlerSet<IMessageHandler>();
        if (!handlers.Add(handler))
            ORVKWebsocketSDKLog.Error(TAG, line);
        return handler;
    }

    /// <summary>Registers a handler for binary frames and returns it. Register one before connecting, or the login confirmation is dropped.</summary>
    public IMessageHandlerProto? RegisterProtoHandler(IMessageHandlerProto? protoHandler)
    {
        if (protoHandler == null)
        {
            ORVKWebsocketSDKLog.Error(TAG, "RegisterHandler,protoHandler isNull");
            return null;
        }

        if (useNativeSocket)
            return protoHandler;
        string address = GetNetConfigConnectUrl("RegisterProtoHandler");
        if (!messagePBHandlers.Add(protoHandler))
            ORVKWebsocketSDKLog.Error(TAG, Describe("RegisterHandler", address, protoHandler));
        ORVKWebsocketSDKLog.Log(TAG, $"RegisterProtoHandler : handlercount:{messagePBHandlers.Count}");
        return protoHandler;
    }

    /// <summary>Unregisters a text handler. If no handler remains, this closes the connection and may drop what was sent in the same frame.</summary>
    public void UnRegisterHander(IMessageHandler? handler)
    {
        if (handler == null)
        {
            ORVKWebsocketSDKLog.Error(TAG, "UnRegisterHander,hander isNull");
            return;
        }

        cachedHandlers.Remove(handler);
        if (useNativeSocket)
            return;
        string address = GetNetConfigConnectUrl("UnRegisterHander");
        ORVKWebsocketSDKLog.Log(TAG, Describe("UnRegisterHander", address, handler));
        if (messageHandlers.TryGetValue(address, out HandlerSet<IMessageHandler>? handlers))
        {
            handlers.Remove(handler);
            if (handlers.Count == 0)
                messageHandlers.Remove(address);
        }

        CloseIfNoHandlers(address);
    }

    /// <summary>Unregisters a binary handler. If no handler remains, this closes the connection and may drop what was sent in the same frame.</summary>
    public void UnRegisterHanderProto(IMessageHandlerProto? protoHandler)
    {
        if (protoHandler == null)
        {
            ORVKWebsocketSDKLog.Error(TAG, "UnRegisterHander,hander isNull");
            return;
        }

        string address = GetNetConfigConnectUrl("UnRegisterHanderProto");
        if (useNativeSocket)
            return;
        ORVKWebsocketSDKLog.Log(TAG, Describe("UnRegisterHander", address, protoHandler));
        if (messagePBHandlers.Remove(protoHandler))
            ORVKWebsocketSDKLog.Log(TAG, $"剩余PBhandler：hashSet.Count:{messagePBHandlers.Count}");
        else
            ORVKWebsocketSDKLog.Log(TAG, "remove pbHandler err: not exists handler");
        CloseIfNoHandlers(address);
    }

    public void notifyWsMessage(string msg) => NotifyHandlers(handler => handler.OnRawMessage(msg));

    public void notifyLoginResult(string result)
    {
        const string success = "login.success";
        NotifyHandlers(handler =>
        {
            if (HandlesCommand(handler, success))
                handler.OnCmdMessage(success, result);
        });
    }

    public void notifyCloseResult(string result)
    {
    }

    private void NotifyHandlers(Action<IMessageHandler> notify)
    {
        foreach (IMessageHandler handler in cachedHandlers.All)
        {
            if (cachedHandlers.Contains(handler))
                Callbacks.Run(notify, handler);
        }
    }

    private static bool HandlesCommand(IMessageHandler handler, string cmd) => handler.GetCmds() is { } commands && Array.IndexOf(commands, cmd) >= 0;

    private string Describe(string action, string? url, object handler) => $"{action},url:{url},handler:{handler.GetType().Name},{DebugValidSession()}";

    private void CloseIfNoHandlers(string address)
    {
        if (messagePBHandlers.Count == 0 && !messageHandlers.ContainsKey(address))
            activeSessionsNew?.CloseAsync();
    }

    private void OnMessage(object? sender, MessageEventArgs message)
    {
        var connection = (WebSocket)sender!;
        ORVKWebsocketSDKLog.Log(TAG, $"websocket onMessage webSocket.Address == {connection.Address}");
        if (message.IsText)
            OnTextMessage(connection, message.Data!);
        else if (message.IsBinary)
            OnMessage(connection, message.RawData!);
    }

    private void OnTextMessage(WebSocket connection, string text)
    {
        Log.Info("webSocket onmessage: isTextmessage,messageEventArgs:" + Secrets.Mask(text));
        if (!messageHandlers.TryGetValue(connection.Address, out HandlerSet<IMessageHandler>? handlers))
            return;
        string? cmd;
        try
        {
            cmd = Json.ReadReceived<Package.Runtime.Model.SerializableConfig.CommandMessage>(text)?.cmd;
        }
        catch (Exception e)
        {
            LogFailure(e);
            return;
        }

        foreach (IMessageHandler handler in handlers.All)
        {
            if (!IsCurrent(handlers, handler, connection))
                continue;
            try
            {
                if (string.IsNullOrEmpty(cmd))
                    handler.OnRawMessage(text);
                else if (HandlesCommand(handler, cmd))
                    handler.OnCmdMessage(cmd, text);
            }
            catch (Exception e)
            {
                LogFailure(e);
            }
        }

        void LogFailure(Exception e) =>
            ORVKWebsocketSDKLog.Error(TAG, $"OnMessage meet Exception,ws:{connection.Address},message:{Secrets.Mask(text)},{e}");
    }

    /// <summary>False once an earlier handler of the same frame has removed this one or replaced the connection.</summary>
    private bool IsCurrent<T>(HandlerSet<T> handlers, T handler, WebSocket connection) where T : class =>
        activeSessionsNew == connection && handlers.Contains(handler);

    private void OnMessage(WebSocket webSocket, byte[] message)
    {
        if (messagePBHandlers.Count == 0)
        {
            ORVKWebsocketSDKLog.Warn(TAG, "protoHandlers is not found");
            return;
        }

        if (OnLoggedInMessage(webSocket, message))
            return;
        ORVKWebsocketSDKLog.Log(TAG, $"webSocket onmessage: call protohandler,protohandler count:{messagePBHandlers.Count}");
        foreach (IMessageHandlerProto handler in messagePBHandlers.All)
        {
            if (!IsCurrent(messagePBHandlers, handler, webSocket))
                continue;
            try
            {
                handler.OnProtoMessage(message);
            }
            catch (Exception e)
            {
                ORVKWebsocketSDKLog.Warn(TAG, $"on message warn : {e}");
            }
        }
    }

    // Raises onLoggedIn and returns true if the frame is the server's login confirmation, which the handlers don't receive.
    private bool OnLoggedInMessage(WebSocket connection, byte[] message)
    {
        PvData? envelope;
        try
        {
            envelope = PvData.Parser.ParseFrom(message);
        }
        catch (Exception e)
        {
            ORVKWebsocketSDKLog.Error("SessionManager------" + e);
            return false;
        }

        if (envelope == null)
        {
            ORVKWebsocketSDKLog.Error("SessionManager---------PvData is null!");
            return false;
        }

        var command = new PvCommandInfo();
        if (envelope.Module != "net" || envelope.Type != 3 || !Any2Object(envelope.Data, ref command) || command.Type != 1)
            return false;
        ORVKWebsocketSDKLog.Log(TAG, "logged in!");
        Report(ref onLoggedIn, connection);
        return true;
    }
}
