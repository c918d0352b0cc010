using System.Globalization;
using Engine.Application;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageMailSDK;
using Tidewell;
using IMessageHandlerProto = Plugins.ORVKStageWebSocketSDK.IMessageHandlerProto;

namespace Plugins.ORVKStageSDK.MailMessage;

/// <summary>Routes mail messages to the event parser or the login handler. A game can also register it with a realtime session for binary frames.</summary>
public class MailProtoHandler : IMessageHandlerProto
{
    public const string TAG = nameof(MailProtoHandler);

    private readonly LoginHandler loginHandler = new();

    /// <summary>Unpacks an <see cref="Any"/>. If it holds another type or is malformed, logs an error and returns false with an empty message.</summary>
    public static bool Any2Object<T>(Any anyData, out T result)
        where T : IMessage, new()
    {
        try
        {
            if (anyData.TryUnpack(out result))
                return true;
            ORVKMailSDKLog.LogError($"Any2Object-----anyData unpack {typeof(T).Name} error.");
        }
        catch (Exception e)
        {
            ORVKMailSDKLog.LogError($"Any2Object-----anyData unpack error : {e}");
        }

        result = new T();
        return false;
    }

    /// <summary>Throws if the message isn't JSON.</summary>
    public void OnMailMessage(string message) => OnMailMessage(MailControllerMini.getInstance().CurrentRun, message);

    /// <summary>Handles the mail message in a realtime frame and ignores other modules. A message that isn't JSON throws.</summary>
    public void OnProtoMessage(byte[] proData)
    {
        ORVKMailSDKLog.Log("on proto message.");
        PvData envelope;
        try
        {
            envelope = PvData.Parser.ParseFrom(proData);
        }
        catch (Exception e)
        {
            ORVKMailSDKLog.LogError($"{TAG}------{e}");
            return;
        }

        try
        {
            if (envelope.Module is "" or "chat")
                ORVKMailSDKLog.Log("on proto message is chat");
            else if (envelope.Module == "net")
                ORVKMailSDKLog.Log("on proto message is net");
            else if (envelope.Module == "mail")
                OnMailFrame(envelope.Data);
        }
        catch (Exception e)
        {
            Log.Exception(e);
            throw;
        }
    }

    internal void OnMailMessage(MailRun run, string message)
    {
        string? cmd = MailJson.Read<SerializableConfig.MailSocketMessage>(message).cmd;
        if (string.IsNullOrEmpty(cmd))
        {
            MessageHandlerMini.OnRawMessage(run, message);
            return;
        }

        ORVKMailSDKLog.Log($"{TAG}---------onCmdMessage cmd : {cmd}");
        loginHandler.OnCmdMessage(cmd, message);
    }

    private void OnMailFrame(Any data)
    {
        ORVKMailSDKLog.Log("on proto message is mail : date : " + Time.UtcNow.ToLocalTime().ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture));
        if (!Any2Object(data, out PvMailJson mail))
            return;
        if (mail.Data.Length > 0)
            OnMailMessage(mail.Data);
        else
            ORVKMailSDKLog.LogError(TAG + "---------PvMailJson.data is null! data : ");
    }
}
