using System.Text;
using Builder;
using Client.Tests.Resources;
using Engine.Application;
using Engine.Hosting;
using Engine.Native;
using Engine.Scene;
using Engine.Tests.Web;
using QUON.Common;

namespace Client.Tests.Startup;

/// <summary>A fixture with an installed client, its version and content services, and a small game.</summary>
internal sealed class ClientStart : IDisposable
{
    private readonly SmallServer server;

    public ClientStart()
    {
        server = new SmallServer(request => Answer(request.Split(' ')[1]));
        Newest.resDownloadUrl = Newest.confDownloadUrl = server.Address + "/cdn";
        Code = new GameCode(Packages.Server + "/../code");
        Packages.Add("Main/bundles.json", """[{ "builtIn": true }]""")
            .Add("Main/Assets/BrennAssets/ModelTemplate/GameInit_AudioNuvo.template",
                $$"""{ "name": "Game", "components": [{ "type": "{{Code.Component}}" }] }""");
        Packages.Build(change: settings => settings with { Code = Code.Files });
        LaunchFiles.Write(Packages.Streaming, new ClientVersion { appVersion = "1.0.0", resVersion = "1.0.0", cfgVersion = "1.0.0", protoVersion = "1" },
            [server.Address + "/version"], Newest);
    }

    public GamePackages Packages { get; } = new();

    public GameCode Code { get; }

    /// <summary>The record that the version service returns.</summary>
    public UpdateVersion Newest { get; } =
        new() { gateWayHost = ["10.0.0.1"], gateWayTcpPort = 9000, serverId = 7, resVersion = "1.0.0", confVersion = "1.0.0", protoVersion = "1" };

    /// <summary>The version service's usual response.</summary>
    public byte[] NewestReply => Reply(Json.Write(new UpdateVersionResponse { retMsg = "", data = Newest }, JsonStyle.Members));

    /// <summary>If set, replaces the version service's response.</summary>
    public Func<byte[]?>? VersionAnswer { get; set; }

    /// <summary>The result code of the platform SDK's initialization.</summary>
    public int SdkCode { get; set; }

    public string? PackageInfo { get; set; } = """{"gameId":1,"channel":"dev"}""";

    /// <summary>The free disk space in bytes; 0 means unknown.</summary>
    public long FreeSpace { get; set; }

    /// <summary>Replaces the content server's response for a path, unless it returns null.</summary>
    public Func<string, byte[]?>? FileAnswer { get; set; }

    /// <summary>The paths requested from the services, in order.</summary>
    public string[] Requests
    {
        get
        {
            lock (server.Requests)
                return [.. server.Requests.Select(request => request.Split(' ')[1])];
        }
    }

    /// <summary>The names of the analytics events sent to the BI service.</summary>
    public List<string> Events { get; } = [];

    public int Restarts { get; private set; }

    public bool CanRestart { get; set; } = true;

    public HeadlessHost Host { get; private set; } = null!;

    public LaunchScene Scene { get; private set; } = null!;

    /// <summary>The component of the game's start template; null until it is instantiated.</summary>
    public Component? Game => SceneObject.FindAll<StageBehaviour>().FirstOrDefault(part => part.GetType().FullName == Code.Component);

    /// <summary>Starts the client in a new host, keeping the files of earlier starts.</summary>
    public void Launch()
    {
        Host?.Dispose();
        Events.Clear();
        Host = Packages.Open();
        GameVersion.Clear();
        Host.PingAnswer = _ => 5;
        NativeSide.Register("com.quon.sdk.stage.StageBridge", () => new Sdk(this));
        NativeSide.Register("com.open.sdk.tools.AndroidPluginTools", () => new Tools(this));
        NativeSide.Register(PluginTool.PluginName, () => new Plugin(this));
        Scene = new LaunchScene();
        new SceneObject("Launcher").Add<Launcher>();
    }

    /// <summary>The texts of the logged errors and exceptions.</summary>
    public string[] Errors() => [.. Host.Entries.Where(entry => entry.Kind is LogKind.Error or LogKind.Exception).Select(entry => entry.Text)];

    public void Dispose()
    {
        Host?.Dispose();
        server.Dispose();
        Packages.Dispose();
    }

    private byte[]? Answer(string path)
    {
        if (path.StartsWith("/version?", StringComparison.Ordinal))
            return VersionAnswer == null ? NewestReply : VersionAnswer();
        if (FileAnswer?.Invoke(path) is { } answer)
            return answer;
        string file = Packages.Server + path["/cdn".Length..];
        return File.Exists(file) ? SmallServer.Reply("200 OK", File.ReadAllBytes(file)) : SmallServer.Reply("404 Not Found");
    }

    public static byte[] Reply(string text) => SmallServer.Reply("200 OK", Encoding.UTF8.GetBytes(text));

    private sealed class Sdk(ClientStart start)
    {
        public void setSceneObjectName(string name) { }

        public void initNativeSDK() => Messages.Send("KXSDKCallback", "InitCallback", $$"""{"code":{{start.SdkCode}},"message":""}""");

        public string getConfigAttrs() => """{"base":{"gameId":"1"}}""";

        public string? getPackageInfo() => start.PackageInfo;

        public string getSyncBaseAttributes(int type) => """{"kx_device_id":"dev 1"}""";

        public void traceEvent(int type, string name, string payload)
        {
            if (type == 203)
                start.Events.Add(name);
        }
    }

    private sealed class Plugin(ClientStart start)
    {
        public bool Init() => true;

        public bool FileExist(string path) => File.Exists($"{start.Packages.Streaming}/{path}");

        public void CopyAFile(string source, string target) => File.Copy($"{start.Packages.Streaming}/{source}", target);

        public long GetInstallAssetsSDCardSize() => start.FreeSpace;
    }

    private sealed class Tools(ClientStart start)
    {
        public void restartApp(NativeObject? activity) =>
            start.Restarts += start.CanRestart ? 1 : throw new InvalidOperationException("The program can't be started.");

        public int getOffsetSafeArea(NativeObject? activity) => 0;
    }
}
