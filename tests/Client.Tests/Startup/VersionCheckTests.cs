using Builder;
using ClientController;
using Engine.Application;
using Engine.Tests.Web;
using QUON.Common;

namespace Client.Tests.Startup;

public sealed class VersionCheckTests : IDisposable
{
    private readonly ClientStart start = new();

    public void Dispose() => start.Dispose();

    [Theory]
    [InlineData("client_version.json", null, "CheckClientVersionFailed")]
    [InlineData("client_version.json", "null", "CheckClientVersionFailed")]
    [InlineData("server_list.json", "{", "CheckServerListFailed")]
    [InlineData("server_list.json", "", "CheckServerListFailed")]
    [InlineData("update_version.json", "", "CheckLocalVersionFailed")]
    [InlineData("update_version.json", null, "CheckLocalVersionFailed")]
    public void A_broken_launch_file_ends_in_the_dialog(string name, string? text, string lastEvent)
    {
        string path = $"{start.Packages.Streaming}/raw_config/{name}", right = File.ReadAllText(path);
        File.Delete(path);
        if (text != null)
            File.WriteAllText(path, text);
        start.VersionAnswer = () => SmallServer.Reply("500 Wrong");
        Fails(lastEvent);

        File.WriteAllText(path, right);
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
    }

    [Theory]
    [InlineData("no json")]
    [InlineData("")]
    [InlineData("""{"retCode":0}""")]
    public void An_invalid_reply_ends_in_the_dialog(string answer)
    {
        start.VersionAnswer = () => ClientStart.Reply(answer);
        Fails("CheckRemoteVersionFailed");
    }

    [Fact]
    public void An_answer_without_content_urls_is_not_saved_and_a_saved_one_is_ignored()
    {
        const string answer = """{"retCode":0,"data":{}}""";
        start.VersionAnswer = () => ClientStart.Reply(answer);
        Fails("CheckRemoteVersionFailed");
        Assert.Null(GameVersion.TryGetCachedUpdateVersion().UpdateVersion);

        start.VersionAnswer = () => SmallServer.Reply("500 Wrong");
        start.Launch();
        GameVersion.SaveUpdateVersion2Cache(answer);
        start.Host.WaitUntil(() => start.Game != null);
        Assert.Equal(GameVersion.EUpdateVersionFrom.LOCAL, GameVersion.GetUpdateVersionFrom());
    }

    [Fact]
    public void A_failing_service_gets_six_requests_and_one_without_a_url_gets_none()
    {
        start.VersionAnswer = () => SmallServer.Reply("500 Wrong");
        start.Launch();
        start.Host.WaitUntil(() => start.Scene.Screen.m_Tips!.Text == "system_errorcode_22514");
        start.Host.WaitUntil(() => start.Game != null);
        Assert.Equal(6, start.Requests.Length);
        Assert.Equal(["LaunchVersionRequest", "LaunchVersionRequest", "LaunchVersionRequest", "LoadCachedUpdateVersion", "LoadLocalUpdateVersion"],
            start.Events.Where(name => name.Contains("Version", StringComparison.Ordinal)));

        File.WriteAllText(start.Packages.Streaming + "/raw_config/server_list.json", """{"DomainList":[]}""");
        File.WriteAllText(start.Packages.Streaming + "/raw_config/update_version.json", Json.Write(start.Newest));
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        Assert.Equal(6, start.Requests.Length);
        Assert.Contains("UpdateBaseUrlNull", start.Events);
        Assert.Equal(GameVersion.EUpdateVersionFrom.LOCAL, GameVersion.GetUpdateVersionFrom());
    }

    [Fact]
    public void A_dead_version_service_whose_machine_answers_pings_is_passed_over()
    {
        LaunchToTheEnd();
        GameVersion.SetServerlistConfig(new ServerListConfig { DomainList = ["http://localhost:1/version", GameVersion.GetWebServerUrl()] });
        GameVersion.SetDomainPing(new() { baseAddress = "localhost", pingSuccess = true, time = 0.001f });
        int before = start.Requests.Length;
        GameHotFixLua.OnReturnLoginStatus(0);
        start.Host.WaitUntil(() => start.Requests.Length > before || start.Scene.Shown.Length > 0);
        Assert.Equal("", start.Scene.Shown);
    }

    [Fact]
    public void A_refusal_without_a_reason_ends_in_the_dialog_of_the_running_game_too()
    {
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        start.VersionAnswer = () => ClientStart.Reply("""{"retCode":1004,"retMsg":""}""");
        GameHotFixLua.OnReturnLoginStatus(0);
        start.Host.WaitUntil(() => start.Scene.Shown.Length > 0);
        Assert.Equal("CheckVersionFailed|ResetTitle", start.Scene.Shown);
    }

    [Fact]
    public void A_newly_installed_application_starts_without_the_version_service()
    {
        LaunchToTheEnd();
        start.Packages.Build("1.1.0", settings => settings with { Code = start.Code.Files });
        (start.Newest.resVersion, start.Newest.confVersion) = ("1.1.0", "1.1.0");
        LaunchFiles.Write(start.Packages.Streaming, new ClientVersion { appVersion = "1.1.0", resVersion = "1.1.0", cfgVersion = "1.1.0", protoVersion = "1" },
            [GameVersion.GetWebServerUrl()], start.Newest);
        start.VersionAnswer = () => SmallServer.Reply("500 Wrong");
        LaunchToTheEnd();
        Assert.Equal(("", "1.1.0"), (start.Scene.Shown, GameVersion.GetResVersion()));
    }

    [Theory]
    [InlineData(null)]
    [InlineData("../x")]
    public void A_reply_without_usable_versions_does_not_replace_the_saved_one(string? version)
    {
        LaunchToTheEnd();
        string right = start.Newest.resVersion!;
        (start.Newest.resVersion, start.Newest.confVersion) = (version, version);
        LaunchToTheEnd();

        start.VersionAnswer = () => SmallServer.Reply("500 Wrong");
        LaunchToTheEnd();
        Assert.Equal(("", right), (start.Scene.Shown, GameVersion.GetResVersion()));
    }

    [Fact]
    public void A_number_that_the_service_leaves_null_does_not_stop_the_start()
    {
        string reply = Json.Write(new UpdateVersionResponse { retMsg = "", data = start.Newest }, JsonStyle.Members);
        start.VersionAnswer = () => ClientStart.Reply(reply.Replace("\"serverId\":7", "\"serverId\":null", StringComparison.Ordinal));
        LaunchToTheEnd();
        Assert.Equal("", start.Scene.Shown);
    }

    [Fact]
    public void A_far_too_long_reply_counts_as_a_failed_transfer()
    {
        start.VersionAnswer = static () => SmallServer.Reply("200 OK", new byte[2 << 20]);
        LaunchToTheEnd();
        Assert.Equal("", start.Scene.Shown);
        Assert.Equal(GameVersion.EUpdateVersionFrom.LOCAL, GameVersion.GetUpdateVersionFrom());
    }

    /// <summary>Starts the client until the game runs or a dialog blocks it.</summary>
    private void LaunchToTheEnd()
    {
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null || start.Scene.Shown.Length > 0);
    }

    private void Fails(string lastEvent)
    {
        start.Launch();
        start.Host.WaitUntil(() => start.Scene.Shown.Length > 0);
        Assert.Equal("CheckVersionFailed|ResetTitle", start.Scene.Shown);
        Assert.Contains(lastEvent, start.Events);
    }
}
