using System.Collections;
using System.Text.Json;
using System.Text.Json.Nodes;
using Engine.Application;
using Engine.Scene;
using Engine.Web;

namespace Plugins.ORVKDebugSDK;

/// <summary>Provides a debug screen with the SDK versions and the last init parameters of the chat and mail SDKs.</summary>
public sealed class DebugSDKAPI : StageBehaviour
{
    private static DebugSDKAPI? instance;

    public static DebugSDKAPI Instance
    {
        get
        {
            if (instance == null)
            {
                var holder = new SceneObject(nameof(DebugSDKAPI));
                holder.KeepAcrossScenes();
                instance = holder.Add<DebugSDKAPI>();
            }

            return instance;
        }
    }

    public static string GetVersion() => ORVKSDKConstant.VERSION;

    public static string GetShaCode() => ORVKSDKConstant.SHA_CODE;

    /// <summary>Reads the SDK versions and init parameters in a coroutine and passes them to the callback as JSON, on the main thread.</summary>
    public void GetSDKVersionJson(Action<string>? callBack, Action<string>? errCallBack) => StartRoutine(ReadVersion(callBack, errCallBack));

    public IEnumerator ReadVersion(Action<string>? callBack, Action<string>? errCallBack)
    {
        using WebRequest request = WebRequest.Get(DebugSDKPath.VERSION_FILE_PATH).Send();
        yield return request;
        if (request.Error.Length == 0 && request.Status == 200)
        {
            var json = new JsonObject
            {
                ["SDKVersion"] = ReadObject(request.Reply!.Text),
                ["chatMailInitParam"] = ReadObject(GetMailChatInitParamJson(errCallBack)),
            };
            Callbacks.Run(callBack, json.ToJsonString(Json.Options(JsonStyle.Members, 2)));
        }
        else
        {
            Callbacks.Run(errCallBack, $"DebugSDK loadVersion err: code: {request.Status},message:{request.Error}");
        }
    }

    /// <summary>The chat SDK's version and last init parameters; an empty object if its debug file is missing or unreadable.</summary>
    public JsonObject GetChatInitParamJson(Action<string>? errCallBack)
    {
        if (ReadLog("DebugSDKLogChat.txt", errCallBack) is not { } text)
            return [];
        try
        {
            JsonObject chat = ReadObject(text);
            return new JsonObject
            {
                ["chatSDkVersion"] = chat["chatSDkVersion"]?.ToString(),
                ["initSDKParam"] = ReadObject(chat["initSDKParam"]!.ToString()),
            };
        }
        catch (Exception e)
        {
            Callbacks.Run(errCallBack, e.ToString());
            return [];
        }
    }

    /// <summary>The mail SDK's last init parameters as JSON; "{}" if its debug file is missing or unreadable.</summary>
    public string GetMailInitParamJson(Action<string>? errCallBack) => ReadLog("DebugSDKLogMail.txt", errCallBack) ?? "{}";

    /// <summary>The chat and mail init parameters as one JSON object. <paramref name="errCallBack"/> is never invoked.</summary>
    public string GetMailChatInitParamJson(Action<string>? errCallBack) => new JsonObject
    {
        ["chatInitParam"] = GetChatInitParamJson(null),
        ["mailInitParam"] = ReadObject(GetMailInitParamJson(null)),
    }.ToJsonString(Json.Options(JsonStyle.Members));

    private static string? ReadLog(string file, Action<string>? errCallBack)
    {
        string path = $"{Folders.Persistent}/DebugSDKLog/{file}";
        if (!File.Exists(path))
        {
            Callbacks.Run(errCallBack, "DebugSDKLog file not include.path: " + path);
            return null;
        }

        try
        {
            return File.ReadAllText(path);
        }
        catch (Exception e)
        {
            Callbacks.Run(errCallBack, e.ToString());
            return null;
        }
    }

    private static JsonObject ReadObject(string text) => JsonNode.Parse(text) as JsonObject ?? throw new JsonException("The text is not a JSON object.");
}
