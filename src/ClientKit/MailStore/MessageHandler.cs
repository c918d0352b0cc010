using System.Text.Json.Nodes;
using Engine.Application;
using Plugins.ORVKStageMailSDK;

namespace Plugins.ORVKStageSDK.MailMessage;

/// <summary>Parses pushed mail events for the local store.</summary>
public class MessageHandler
{
    public const string TAG = nameof(MessageHandler);

    /// <summary>Null: this handler takes no commands.</summary>
    public string[]? GetCmds() => null;

    /// <summary>Callable from any thread. Never throws: a message that can't be read is logged and dropped.</summary>
    public void OnRawMessage(string message)
    {
        try
        {
            StoreLog.Info(TAG + " " + message);
            if (Json.ParseReceived(message) is JsonObject push && push["type"]?.ToString() == MailController.TYPE)
                Dispatch(push);
        }
        catch (Exception e)
        {
            StoreLog.Error(TAG + e.Message);
        }
    }

    private static void Dispatch(JsonObject push)
    {
        MailController store = MailController.getInstance();
        switch (push["event"]?.ToString())
        {
            case ORVKSDKConstant.MAIL_NEW_EVENT:
                store.onMailUpdate(ReadAndRecord<ORVKMailData>(push, "mailList"));
                break;
            case ORVKSDKConstant.MAIL_UPDATE_EVENT:
                store.onMailUpdate(ReadAndRecord<string>(push, "mailIdList"));
                break;
            case ORVKSDKConstant.MAIL_GLOBAL:
                ORVKMailSDKLog.AddLogDot(ORVKMailSDKLog.TAG_MAIL_UPDATE, push);
                store.onMailUpdate(push);
                break;
        }
    }

    /// <summary>Reads the push's list, after copying its text to the event log under <paramref name="key"/>.</summary>
    private static List<T>? ReadAndRecord<T>(JsonObject push, string key)
    {
        string param = push["param"]?.ToJsonString(Json.Options(JsonStyle.Members)) ?? "";
        var record = new Dictionary<string, string> { [key] = param };
        if (push["r"] is { } r)
            record["r"] = r.ToString();
        ORVKMailSDKLog.AddLogDot(ORVKMailSDKLog.TAG_MAIL_UPDATE, record);
        return Json.ReadReceived<List<T>>(param, JsonStyle.Members);
    }
}
