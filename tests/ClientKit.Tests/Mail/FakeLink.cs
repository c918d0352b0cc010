using System.Text.Json.Nodes;
using Engine.Application;
using Engine.Native;
using Engine.Scene;
using Plugins.ORVKWebSessionSDK;
using Services;

namespace ClientKit.Tests.Mail;

/// <summary>Stands in for the native foundation SDK: answers "initSDK" with a configuration and a login, and forwards the mail service's pushes.</summary>
internal sealed class FakeLink
{
    public const string Config = "didRecieveConfigCallback";
    public const string Status = "websocketConnectStatusCallback";
    public const string Mail = "recieveMailModuleDataCallback";

    private volatile NativeProxy? game;
    private volatile string? userId;

    /// <summary>Registers itself with the running host.</summary>
    public FakeLink(LocalServices services)
    {
        Configuration = new JsonObject { ["serverApiSecret"] = services.Keys.ApiSecret, ["serverApiUrl"] = services.Address };
        NativeSide.Register("com.pluv.platform.foudation.manager.FoundationSDKManager", () => this);
        services.Mail.Pushed += (role, json) =>
        {
            if (ForwardsPushes && role.ToString() == userId)
                Push(json);
        };
    }

    public enum Route
    {
        CallingThread,
        OwnThread,
        EngineMessage,
    }

    public JsonObject Configuration { get; }

    public Route Via { get; set; }

    /// <summary>When false, "initSDK" gets no answer and the test calls <see cref="Call"/> or <see cref="LogIn"/> itself.</summary>
    public bool AnswersInit { get; set; } = true;

    public bool ForwardsPushes { get; set; } = true;

    /// <summary>The parameter text of each "initSDK".</summary>
    public List<string> Inits { get; } = [];

    /// <summary>Runs inside "initSDK" before the answer, when the new receiver is registered but the link still serves the previous player.</summary>
    public Action? BeforeSwitch { get; set; }

    /// <summary>Runs when the bridge already routes calls to a new receiver but the link doesn't know of it yet.</summary>
    public Action? BeforeRegistration { get; set; }

    public void registerSDKCallGameInstance(NativeProxy proxy)
    {
        BeforeRegistration?.Invoke();
        game = proxy;
    }

    public string gameCallSdk(NativeObject? activity, string methodName, string paramJson)
    {
        BeforeSwitch?.Invoke();
        Inits.Add(paramJson);
        userId = (string?)JsonNode.Parse(paramJson)!["userId"];
        if (AnswersInit)
        {
            Call(Config, Configuration.ToJsonString());
            LogIn();
        }

        return "{}";
    }

    public void LogIn() => Call(Status, """{"code":1}""");

    public void Push(string json) => Call(Mail, json);

    public void Call(string method, string json)
    {
        if (Via == Route.EngineMessage)
        {
            var call = new ORVKStagePlayer.ORVKMethodInfo { methodName = method, methodParam = json };
            Messages.Send(ORVKStagePlayer.GAME_OBJECT_NAME, "callVoidFun", Json.Write(call));
        }
        else if (Via == Route.OwnThread)
        {
            var thread = new Thread(() => game!.Invoke<string>("callStringFun", method, json));
            thread.Start();
            thread.Join();
        }
        else
        {
            game!.Invoke<string>("callStringFun", method, json);
        }
    }
}
