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
    public void A_refusal_without_a_reason_ends_in_the_dialog_of_the_running_game_too()
    {
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        start.VersionAnswer = () => ClientStart.Reply("""{"retCode":1004,"retMsg":""}""");
        GameHotFixLua.OnReturnLoginStatus(0);
        start.Host.WaitUntil(() => start.Scene.Shown.Length > 0);
        Assert.Equal("CheckVersionFailed|ResetTitle", start.Scene.Shown);
    }

    private void Fails(string lastEvent)
    {
        start.Launch();
        start.Host.WaitUntil(() => start.Scene.Shown.Length > 0);
        Assert.Equal("CheckVersionFailed|ResetTitle", start.Scene.Shown);
        Assert.Contains(lastEvent, start.Events);
    }
}
