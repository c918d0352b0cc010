using System.Text.Json.Nodes;
using Engine.Hosting;
using Plugins.ORVKDebugSDK;

namespace ClientKit.Tests.Util;

public sealed class DebugTests
{
    [Fact]
    public void The_version_json_includes_the_init_parameters()
    {
        string program = AppContext.BaseDirectory;
        using var host = new HeadlessHost(new HostSettings { Streaming = program + "streaming" });
        string logs = Engine.Application.Folders.Persistent + "/DebugSDKLog";
        Directory.CreateDirectory(logs);
        var errors = new List<string>();
        Assert.Equal("{}", DebugSDKAPI.Instance.GetMailInitParamJson(errors.Add));
        Assert.Equal($"DebugSDKLog file not include.path: {logs}/DebugSDKLogMail.txt", Assert.Single(errors));

        File.WriteAllText(logs + "/DebugSDKLogMail.txt", """{"appId":"quon"}""");
        File.WriteAllText(logs + "/DebugSDKLogChat.txt", """{"initSDKParam":"{\"a\":1}","chatSDkVersion":12}""");
        string? json = null;
        DebugSDKAPI.Instance.GetSDKVersionJson(text => json = text, errors.Add);
        host.WaitUntil(() => json != null);
        JsonNode facts = JsonNode.Parse(json!)!;
        Assert.Equal("""{"chatInitParam":{"chatSDkVersion":"12","initSDKParam":{"a":1}},"mailInitParam":{"appId":"quon"}}""",
            facts["chatMailInitParam"]!.ToJsonString());
        Assert.Equal(Plugins.ORVKCommonDataSDK.ORVKSDKConstant.VERSION, (string?)facts["SDKVersion"]!["orvkcommondatasdk"]);
    }

    [Fact]
    public void A_missing_version_file_invokes_the_error_callback()
    {
        using var host = new HeadlessHost();
        string? error = null;
        DebugSDKAPI.Instance.GetSDKVersionJson(null, text => error = text);
        host.WaitUntil(() => error != null);
        Assert.StartsWith("DebugSDK loadVersion err: code: 404,message:HTTP 404", error);
    }
}
