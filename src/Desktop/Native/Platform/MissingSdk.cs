using System.Text.Json.Nodes;
using Engine.Application;
using Engine.Native;
using KXSDK.Common;

namespace Desktop.Native;

/// <summary>Stands in for the native chat and picture upload SDKs, which don't exist on desktop. Every call returns "not supported".</summary>
internal sealed class MissingSdk
{
    public const string ChatClassName = "com.pluv.platform.chat.data.manager.ChatSDKManager";
    public const string PictureClassName = "com.pluv.platform.picture.PictureSDKManager";

    public void registerSDKCallGameInstance(NativeProxy instance) => Unsupported.LogOnce();

    public string gameCallSdk(NativeObject? activity, string methodName, string? paramJson) =>
        new JsonObject { ["code"] = KXCode.METHOD_UNSPPORT, ["message"] = Unsupported.Message }.ToJsonString(Json.Options(JsonStyle.Members));
}
