/*
 * Checks the bridge between the game and the native side, with Sdk in the place of the native
 * manager and Game as the registered game. The constructor registers sdk under the manager's class
 * name before a test calls the API. Calls reach the game in two ways: through the NativeProxy
 * objects that Sdk collects, or as engine messages to the player object, which need host.Step to
 * be delivered. The tests then read Game.Calls and the host's log.
 */
using System.Text.Json;
using Engine.Hosting;
using Engine.Native;
using Engine.Scene;
using Plugins.ORVKStageWebSocketSDK;
using Plugins.ORVKWebSessionSDK;

namespace ClientKit.Tests.Realtime;

public sealed class BridgeTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly Sdk sdk = new();
    private readonly Game game = new();

    public BridgeTests()
    {
        NativeSide.Register("com.pluv.platform.foudation.manager.FoundationSDKManager", () => sdk);
        ORVKWebsocketSDKLog.SetLogLevel(ELogLevel.LOG);
        ORVKWebsocketSDKLog.SetConsoleLog(true);
    }

    public void Dispose() => host.Dispose();

    [Fact]
    public void The_native_side_reaches_the_game_that_registered_last()
    {
        Assert.Equal("{}", ORVKWebSessionAPI.Instance.sdkCallGameAPI("early", "{}"));
        ORVKWebSessionAPI.Instance.registerSDKCallGameInstance(new Game());
        ORVKWebSessionAPI.Instance.registerSDKCallGameInstance(game);
        // Each registration passes the native side a new proxy, but both share one player object
        // in the scene.
        Assert.Equal(2, sdk.Games.Count);
        Assert.Single(SceneObject.FindAll<ORVKStagePlayer>());
        Assert.Equal("initSDK {}", ORVKWebSessionAPI.Instance.gameCallSdk("initSDK", "{}"));
        Assert.Null(ORVKWebSessionAPI.Instance.gameCallSdk("unknown", "{}"));

        // The proxy from the first registration still answers for the latest game. Empty and null
        // answers become {}, and an exception in the game becomes null.
        string?[] answers = OnNativeThread(() => new[] { "answer", "", null, "fails" }
            .Select(answer => sdk.Games[0].Invoke<string>("callStringFun", "method", answer!)).ToArray());
        Assert.Equal(["answer", "{}", "{}", null], answers);
        OnNativeThread(() => sdk.Games[1].Invoke<object>("callVoidFun", "void", "fails"));
        Assert.Equal("void fails", game.Calls[^1]);
    }

    [Fact]
    public void Engine_messages_reach_the_game_when_they_hold_a_call()
    {
        ORVKWebSessionAPI.Instance.registerSDKCallGameInstance(game);
        foreach (string text in (string[])["", "no json", """{"methodName":"x"}""",
            """{"methodName":"a","methodParam":"fails"}""", """{"methodName":"b","methodParam":"{}"}"""])
            Messages.Send(ORVKStagePlayer.GAME_OBJECT_NAME, "callVoidFun", text);
        host.Step();
        Assert.Equal(["x ", "a fails", "b {}"], game.Calls);
        string log = string.Join("\n", host.Entries.Select(entry => entry.Text));
        // Splitting at n occurrences gives n + 1 pieces. The two come from the first two texts,
        // which hold no call; the text without a parameter still arrives, and the failing one does
        // not stop the next.
        Assert.Equal(2, log.Split("callWebsocketVoidFun method and param is null!").Length - 1);
        Assert.Contains("fromJson err:", log);
        Assert.Contains("callWebsocketVoidFun err:", log);
    }

    [Fact]
    public void The_service_secret_reaches_the_game_but_no_log()
    {
        ORVKWebSessionAPI.Instance.registerSDKCallGameInstance(game);
        const string json = """{"serverApiSecret":"open sesame","disableSDK":0}""";
        ORVKWebSessionAPI.Instance.gameCallSdk("x", json);
        sdk.Games[0].Invoke<string>("callStringFun", "didRecieveConfigCallback", json);
        Messages.Send(ORVKStagePlayer.GAME_OBJECT_NAME, "callVoidFun",
            JsonSerializer.Serialize(new { methodName = "m", methodParam = json }));
        host.Step();
        Assert.Equal(["didRecieveConfigCallback " + json, "m " + json], game.Calls);
        // Shows that the payload was logged at all; without it, the next check would also pass on
        // an empty log.
        Assert.Contains(host.Entries, entry => entry.Text.Contains("disableSDK"));
        Assert.DoesNotContain(host.Entries, entry => entry.Text.Contains("sesame"));
    }

    private static T OnNativeThread<T>(Func<T> call)
    {
        T result = default!;
        // An exception that left the call would go unhandled on this thread and take the test
        // process down, so the bridge has to catch it. Join ensures that the result is set before
        // it is read.
        var thread = new Thread(() => result = call());
        thread.Start();
        thread.Join();
        return result;
    }

    private sealed class Sdk
    {
        public List<NativeProxy> Games { get; } = [];

        public void registerSDKCallGameInstance(NativeProxy game) => Games.Add(game);

        public string? gameCallSdk(NativeObject? activity, string methodName, string paramJson) =>
            methodName == "unknown" ? null : methodName + " " + paramJson;
    }

    /// <summary>Records each call and echoes its parameter, or throws if that is "fails".</summary>
    private sealed class Game : ORVKWebSessionSdkCallGameAPI
    {
        public List<string> Calls { get; } = [];

        public override string? sdkCallGameAPI(string methodName, string jsonParam)
        {
            // Recorded before the throw, so failing calls are in the list as well.
            Calls.Add(methodName + " " + jsonParam);
            return jsonParam == "fails" ? throw new InvalidOperationException() : jsonParam;
        }
    }
}
