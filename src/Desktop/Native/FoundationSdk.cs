using System.Net.Http.Headers;
using System.Text.Json.Nodes;
using Engine.Application;
using Engine.Native;
using Engine.Web;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageWebSocketSDK;
using Tidewell;

namespace Desktop.Native;

/// <summary>
/// The desktop's foundation SDK. Once started it loads the mail configuration and stays logged in at the gateway.
/// It reports the configuration, each login and each pushed mail to the game from thread-pool threads.
/// </summary>
internal sealed class FoundationSdk
{
    public const string ClassName = "com.pluv.platform.foudation.manager.FoundationSDKManager";

    private static readonly HttpClient http = new()
    {
        Timeout = TimeSpan.FromSeconds(60),
        DefaultRequestHeaders = { { "User-Agent", WebRequest.UserAgent } },
    };

    private static CancellationTokenSource? running;

    private readonly Lock sending = new();
    private volatile NativeProxy? game;

    static FoundationSdk() => App.Ended += static () => running?.Cancel();

    /// <summary>Sets the proxy to call, and closes the connection: what it delivers is meant for the previous receiver. "initSDK" opens the next.</summary>
    public void registerSDKCallGameInstance(NativeProxy instance)
    {
        running?.Cancel();
        game = instance;
    }

    /// <summary>"initSDK" replaces the connection with one for the given player; other methods are ignored. Always returns "{}".</summary>
    public string gameCallSdk(NativeObject? activity, string methodName, string paramJson)
    {
        if (methodName == "initSDK" && Json.Read<Player>(paramJson, JsonStyle.Members) is { } player)
        {
            running?.Cancel();
            running = new CancellationTokenSource();
            SdkVersion version = CommonDataSDK.GetSDKVersion();
            string query = SessionManager.Instance.CreatUrlParams(
                player.appId, player.userId, player.serverId, version.commonSdkVersion, version.chatSdkVersion, version.mailSdkVersion);
            CancellationToken stop = running.Token;
            Task.Run(() => Serve(player, query, stop), stop).Forget();
        }

        return "{}";
    }

    private async Task Serve(Player player, string query, CancellationToken stop)
    {
        JsonObject configuration = await LoadConfiguration(player, stop);
        var common = configuration["commondata"] as JsonObject;
        JsonObject mail = configuration["mail"]?.DeepClone() as JsonObject ?? [];
        foreach (string key in (string[])["serverApiSecret", "serverApiUrl"])
        {
            // A JSON null would reach the mail SDK as the text "null" and hide the mail section's own value.
            if (Text(common, key) is { } value)
                mail[key] = value;
        }

        Send("didRecieveConfigCallback", mail.ToJsonString(Json.Options(JsonStyle.Members)), stop);

        string gateway = Text(common, "webSocketUrl") ?? CommonDataSDK.GetDefaultWebSocketUrl(player.domainType, player.serverType);
        var link = new GatewayLink(gateway + query, envelope => OnEnvelope(envelope, stop));
        stop.Register(link.Dispose);
    }

    private void OnEnvelope(PvData envelope, CancellationToken stop)
    {
        if (GatewayLink.IsLoginConfirmation(envelope))
            Send("websocketConnectStatusCallback", """{"code":1}""", stop);
        else if (envelope.Module == "mail" && envelope.Data?.TryUnpack(out PvMailJson mail) == true)
            Send("recieveMailModuleDataCallback", mail.Data, stop);
    }

    // A replaced connection may still hold frames for the previous player. The lock puts its last call before the new connection's first.
    // The main thread never takes it: the game may be holding a lock of its own that the call waits for.
    private void Send(string method, string json, CancellationToken stop)
    {
        lock (sending)
        {
            if (!stop.IsCancellationRequested)
                game?.Invoke<string>("callStringFun", method, json);
        }
    }

    /// <summary>A member as text, even if it is written as a number; null if it is missing, null or empty.</summary>
    private static string? Text(JsonObject? section, string key) => section?[key]?.ToString() is { Length: > 0 } text ? text : null;

    private static async Task<JsonObject> LoadConfiguration(Player player, CancellationToken stop)
    {
        string service = CommonDataSDK.GetDefaultHttpDomain(player.domainType, player.serverType);
        while (true)
        {
            string problem;
            try
            {
                using HttpResponseMessage response = await http.PostAsync(ConfigurationUrl(service, player), ConfigurationRequest(player), stop);
                JsonNode? reply = Json.ParseReceived(await response.Content.ReadAsStringAsync(stop));
                if (Json.TryReadWhole(reply?["code"]?.ToString(), out int code) && code == 1 && reply!["data"] is JsonObject data)
                    return data;
                problem = $"{(int)response.StatusCode} {reply?["message"]}";
            }
            catch (Exception e) when (!stop.IsCancellationRequested)
            {
                problem = e.Message;
            }

            Log.Warning($"Failed to load the mail configuration from {service}, retrying: {problem}");
            await Task.Delay(GatewayLink.RetryDelay, stop);
        }
    }

    private static string ConfigurationUrl(string service, Player player)
    {
        string time = TimeHelper.ClientTimeNow().ToString();
        string? sign = EncryptHelper.signInitConfig(player.appId, player.userId, time);
        return $"{service}/v2/configuration/client/get?u={player.userId}&t={time}&s={sign}&a={player.appId}";
    }

    private static StringContent ConfigurationRequest(Player player) => new(Json.Write(new Request
    {
        appId = player.appId,
        userId = player.userId,
        serverId = player.serverId,
    }), new MediaTypeHeaderValue("application/json", "utf-8"));

    /// <summary>The parameter of "initSDK".</summary>
    private sealed class Player
    {
        public string appId { get; set; } = "";
        public int serverId { get; set; }
        public string userId { get; set; } = "";
        public int serverType { get; set; }
        public int domainType { get; set; }
    }

    /// <summary>The body of the configuration request.</summary>
    private sealed class Request
    {
        public string? appId;
        public string? userId;
        public int serverId;
        public string[] modules = ["mail", "commondata"];
    }
}
