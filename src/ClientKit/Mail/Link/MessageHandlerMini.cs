using System.Text.Json;
using Package.Runtime.CommonUtils;
using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageMailSDK;
using static SerializableConfig;

namespace Plugins.ORVKStageSDK.MailMessage;

/// <summary>Parses pushed mail events for the live client.</summary>
public class MessageHandlerMini
{
    public const string TAG = "MessageHandler";

    /// <summary>Null: this handler takes no commands.</summary>
    public string[]? GetCmds() => null;

    /// <summary>Callable from any thread. Never throws: a message that can't be read is logged and dropped.</summary>
    public void OnRawMessage(string message) => OnRawMessage(MailControllerMini.getInstance().CurrentRun, message);

    internal static void OnRawMessage(MailRun run, string message)
    {
        try
        {
            ORVKMailSDKLog.Log($"{TAG} {message}");
            if (MailJson.Read<MailSocketMessage>(message).type == MailControllerMini.TYPE)
                Dispatch(run, new JsonParserEZ(message)["event"], message);
        }
        catch (Exception e)
        {
            ORVKMailSDKLog.LogError(TAG + e.Message);
        }
    }

    private static void Dispatch(MailRun run, string? eventName, string message)
    {
        switch (eventName)
        {
            case ORVKSDKConstant.MAIL_NEW_EVENT:
                MailControllerMini.NotifyMailUpdate(run, MailJson.Read<NewMailEvent>(message).param);
                break;
            case ORVKSDKConstant.MAIL_UPDATE_EVENT:
                List<string> ids = MailJson.Read<UpdateMailEvent>(message).param ?? throw new JsonException("The event has no param.");
                MailControllerMini.getInstance().GetMailDataFunction(run, [.. ids], reply => MailControllerMini.NotifyMailUpdate(run, reply.data?.mailList));
                break;
            case ORVKSDKConstant.MAIL_REDPOINTCOUNT:
                RedPointCountEvent counts = MailJson.Read<RedPointCountEvent>(message);
                counts.EventJson = eventName;
                MailControllerMini.NotifyRedPointCount(run, counts);
                break;
        }
    }
}
