using System.Text.Json.Nodes;
using Engine.Application;
using Engine.Native;
using KXSDK.Common;

namespace Desktop.Native;

/// <summary>Stands for the phone's own chat and picture screens, which a desktop doesn't have.</summary>
internal sealed class MissingSdk
{
    public const string ChatClassName = "com.pluv.platform.chat.data.manager.ChatSDKManager";
    public const string PictureClassName = "com.pluv.platform.picture.PictureSDKManager";

    public void registerSDKCallGameInstance(NativeProxy instance) => NotHere.Note();

    public string gameCallSdk(NativeObject? activity, string methodName, string? paramJson) =>
        new JsonObject { ["code"] = KXCode.METHOD_UNSPPORT, ["message"] = NotHere.Text }.ToJsonString(Json.Options(JsonStyle.Members));
}
