using System.Text.Json;
using System.Text.Json.Nodes;
using Engine.Application;
using Plugins.ORVKCommonDataSDK;
using Plugins.OrvkUtilSDK;
using Services;

namespace ClientKit.Tests.CommonData;

public sealed class ConfigurationTests
{
    [Fact]
    public void A_load_provides_the_sections_urls_and_secret()
    {
        using var kit = new Kit();
        kit.Services.Configuration.Change = data => data["mail"]!["limit"] = 5;
        Kit.Init();
        Assert.Equal(["no copy", "text", "server"], kit.Load());

        Assert.Equal("""{"limit":5}""", CommonDataSDK.GetMailGlobalConfig());
        Assert.Equal(kit.Services.Address, DomainConfigV2.GET_HTTP_BASE_DOMAIN);
        Assert.Equal(kit.Services.Address.Replace("http", "ws") + "/v2/gateway/ws", DomainConfigV2.GET_WEBSOCKET_URL);
        Assert.Equal(kit.Services.Keys.ApiSecret, DomainConfigV2.GetServerApiSecret());
        JsonNode body = JsonNode.Parse(Assert.Single(kit.Services.Configuration.Traffic.Calls).Body)!;
        Assert.Equal(["appId", "userId", "serverId", "appInfo", "deviceInfo", "netSdkData", "chatSdkData", "mailSdkData", "communitySdkData",
            "commondataSdkData", "pictureuploadSdkData", "friendSdkData", "modules"], body.AsObject().Select(member => member.Key));
        Assert.Equal(("42", 7, 10167), ((string?)body["userId"], (int)body["serverId"]!, (int)body["commondataSdkData"]!["stageVersion"]!));

        // A later call reuses the outcome, and after a restart the saved copy is available at once.
        Assert.Equal(["server", "text"], LoadAgain(kit));
        Assert.Single(kit.Services.Configuration.Traffic.Calls);
        kit.Restart();
        Kit.Init();
        Assert.Equal(["copy", "text", "server"], kit.Load());
    }

    [Fact]
    public void Concurrent_loads_share_one_request()
    {
        using var kit = new Kit();
        Kit.Init();
        var events = new List<string>();
        CommonDataSDK.InitConfig(() => events.Add("first"), null, text => events.Add("first text"), () => events.Add("failed"), 0);
        CommonDataSDK.InitConfig(() => events.Add("second"), _ => events.Add("local"), text => events.Add("second text"), () => events.Add("failed"), 0);
        kit.Host.WaitUntil(() => events.Contains("second text"));
        Assert.Equal(["first text", "first", "second", "second text"], events);
        Assert.Single(kit.Services.Configuration.Traffic.Calls);
    }

    [Theory]
    [InlineData("code")]
    [InlineData("status")]
    [InlineData("""{"code":1,"message":"ok","data":""}""")]
    [InlineData("""{"code":1,"message":"ok","data":null}""")]
    [InlineData("""{"code":1,"message":"ok","data":"{\"mail\":{}}"}""")]
    [InlineData("no json")]
    public void A_failed_load_is_reported_and_keeps_the_saved_copy(string fault)
    {
        using var kit = new Kit();
        Kit.Init();
        kit.Load();
        kit.Restart();
        Kit.Init();
        string saved = ConfigManager.Instance.ReadLocalConfig("42");
        if (fault == "code")
            kit.Services.Configuration.Code = 2;
        else if (fault == "status")
            kit.Services.Configuration.Traffic.Status = 500;
        else
            kit.Services.Configuration.Traffic.Answer = fault;
        Assert.Equal(["copy", "error"], kit.Load());
        Assert.Equal("{}", CommonDataSDK.GetMailGlobalConfig());
        Assert.NotEmpty(saved);
        Assert.Equal(saved, ConfigManager.Instance.ReadLocalConfig("42"));

        // Another call tries again.
        kit.Services.Configuration.Code = 1;
        kit.Services.Configuration.Traffic.ClearFaults();
        Assert.Equal(["copy", "text", "server"], kit.Load());
    }

    [Theory]
    [InlineData(500, null, "HTTP 500")]
    [InlineData(null, """{"code":401,"message":"wrong signature"}""", "wrong signature")]
    [InlineData(null, "<html>Welcome to our hotel", "Welcome to our hotel")]
    public void One_warning_names_the_service_that_can_not_be_used_and_the_cause(int? status, string? answer, string cause)
    {
        using var kit = new Kit();
        Kit.Init();
        ORVKUtilSDKLog.EnableConsoleLog(CommonDataSDKLog.PACKAGE_NAME, false);
        ORVKUtilSDKLog.EnableConsoleLog(UtilSDKV2Log.PACKAGE_NAME, false);
        foreach (Traffic traffic in (Traffic[])[kit.Services.Configuration.Traffic, kit.Services.Users.Traffic])
            (traffic.Status, traffic.Answer) = (status, answer);
        kit.Load();
        CommonUserManager.Instance.GetUserNameById("77");
        kit.Host.WaitUntil(() => Warnings().Length == 2);
        Assert.All(Warnings(), warning => Assert.StartsWith(kit.Services.Address, warning));

        string[] Warnings() => [.. kit.Host.Entries.Where(entry => entry.Kind == LogKind.Warning && entry.Text.Contains(cause)).Select(entry => entry.Text)];
    }

    [Fact]
    public void A_failed_refresh_keeps_the_loaded_configuration()
    {
        using var kit = new Kit();
        Kit.Init();
        kit.Load();
        kit.Services.Configuration.Traffic.Status = 500;
        Task refresh = ConfigManager.Instance.RequestSwitchAndConfigReqV2();
        kit.Host.WaitUntil(() => refresh.IsCompleted);
        Assert.Equal(["server", "text"], LoadAgain(kit));
    }

    [Fact]
    public void A_throwing_callback_or_a_destroyed_sdk_does_not_block_later_loads()
    {
        using var kit = new Kit();
        Kit.Init();
        bool invoked = false;
        CommonDataSDK.InitConfig(() => throw new InvalidOperationException("the game's"), null, null, null, 0);
        CommonDataSDK.InitConfig(() => invoked = true, null, null, null, 0);
        kit.Host.WaitUntil(() => invoked);
        Assert.Contains(kit.Host.Entries, entry => entry.Kind == LogKind.Exception && entry.Text.Contains("the game's"));

        CommonDataSDK.Destroy();
        Kit.Init();
        kit.Services.Configuration.Traffic.Hold();
        CommonDataSDK.InitConfig(() => Assert.Fail("destroyed"), null, null, () => Assert.Fail("destroyed"), 0);
        kit.Host.WaitUntil(() => kit.Services.Configuration.Traffic.Calls.Count == 2);
        CommonDataSDK.Destroy();
        kit.Services.Configuration.Traffic.Release();
        Kit.Init("43");
        kit.Load();
        Assert.Contains("\"43\"", CommonDataSDK.GetUserInfoJson());
    }

    [Fact]
    public void A_load_that_is_repeated_inside_its_callback_does_not_nest()
    {
        const int loads = 10;
        int started = 0, depth = 0, deepest = 0;
        using var kit = new Kit();
        kit.Services.Configuration.Traffic.Status = 503;
        Kit.Init();
        Load();
        kit.Host.WaitUntil(() =>
        {
            kit.Host.Step(1);
            return started == loads;
        });
        Assert.Equal(1, deepest);

        void Load()
        {
            started++;
            CommonDataSDK.InitConfig(null, null, null, Retry, 0);
        }

        void Retry()
        {
            deepest = Math.Max(deepest, ++depth);
            if (started < loads)
                Load();
            depth--;
        }
    }

    [Fact]
    public void A_callback_that_changes_the_user_is_the_last_one_of_the_old_user()
    {
        using var kit = new Kit();
        Kit.Init();
        var events = new List<string>();
        CommonDataSDK.InitConfig(() => events.Add("first"), null, ChangeUser, null, 0);
        CommonDataSDK.InitConfig(() => events.Add("second"), null, null, null, 0);
        kit.Host.WaitUntil(() => CommonDataSDK.UserId == "43");
        kit.Load();
        Assert.Empty(events);

        static void ChangeUser(string? configuration)
        {
            CommonDataSDK.Destroy();
            Kit.Init("43");
        }
    }

    [Fact]
    public void A_load_inside_a_callback_provides_the_urls_and_the_saved_copy_at_once()
    {
        using var kit = new Kit();
        Kit.Init("43");
        kit.Load();
        CommonDataSDK.Destroy();
        Kit.Init();
        string? url = null, user = null;
        var events = new List<string>();
        CommonDataSDK.InitConfig(ChangeUser, null, null, null, 0);
        kit.Host.WaitUntil(() => events.Contains("server"));
        Assert.Equal(["copy", "returned", "server"], events);
        Assert.Equal(DomainConfigV2.GetDefaultWebSocketUrl(), url);
        Assert.Contains("\"43\"", user);
        // Outside callbacks the known outcome is reported at once.
        CommonDataSDK.InitConfig(() => events.Add("again"), null, null, null, 0);
        Assert.Equal("again", events[^1]);

        void ChangeUser()
        {
            CommonDataSDK.Destroy();
            DomainConfigV2.SetWebsocketUrl("ws://the.last.users");
            Kit.Init("43");
            CommonDataSDK.InitConfig(() => events.Add("server"), text => events.Add(text == null ? "no copy" : "copy"), null, null, 0);
            (url, user) = (DomainConfigV2.GET_WEBSOCKET_URL, CommonDataSDK.GetUserInfoJson());
            events.Add("returned");
        }
    }

    /// <summary>The reply to the load before the login can come before or after the login.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_load_before_the_login_does_not_cost_the_player_the_configuration(bool isLate)
    {
        using var kit = new Kit();
        var events = new List<string>();
        kit.Services.Configuration.Code = 2;
        if (isLate)
            kit.Services.Configuration.Traffic.Hold(afterwards: true);
        CommonDataSDK.InitConfig(() => events.Add("server"), null, null, () => events.Add("error"), 0);
        kit.Host.WaitUntil(() => isLate ? kit.Services.Configuration.Traffic.Calls.Count == 1 : events.Count == 1);
        Kit.Init();
        kit.Services.Configuration.Code = 1;
        if (isLate)
            kit.Services.Configuration.Traffic.Release();
        Assert.DoesNotContain("error", kit.Load());
        Assert.Equal([isLate ? "server" : "error"], events);
        Assert.Contains("\"42\"", CommonDataSDK.GetUserInfoJson());
    }

    [Fact]
    public void Requests_of_the_last_user_do_not_hold_up_the_next_one()
    {
        using var kit = new Kit();
        Kit.Init();
        kit.Services.Users.Traffic.Hold();
        for (int i = 0; i < HttpHelper.MAX_HTTP_COUNT; i++)
            CommonUserManager.Instance.GetUserNameById("unknown " + i);
        kit.Host.WaitUntil(() => kit.Services.Users.Traffic.Calls.Count == HttpHelper.MAX_HTTP_COUNT);
        CommonDataSDK.Destroy();
        Kit.Init("43");
        Assert.Contains("server", kit.Load());
    }

    [Fact]
    public void A_loaded_configuration_is_on_disk_before_the_program_ends()
    {
        using var kit = new Kit();
        Kit.Init();
        kit.Load();
        Assert.Contains(Directory.GetFiles(kit.Persistent), file => File.ReadAllText(file).Contains(ConfigManager.CONFIG_NAMEV4));
    }

    [Theory]
    [InlineData("null")]
    [InlineData("1.0")]
    [InlineData("\"\"")]
    [InlineData("{}")]
    public void A_carelessly_written_number_does_not_cost_the_configuration(string number)
    {
        using var kit = new Kit();
        kit.Services.Configuration.Change = data => data["commondata"]!["hideTranslateButton"] = JsonNode.Parse(number);
        Kit.Init();
        kit.Load();
        Assert.Equal(kit.Services.Keys.ApiSecret, DomainConfigV2.GetServerApiSecret());
    }

    [Fact]
    public void The_secret_of_a_configuration_that_comes_as_text_stays_out_of_the_log()
    {
        using var kit = new Kit();
        string data = """{"commondata":{"serverApiSecret":"open sesame"}}""";
        kit.Services.Configuration.Traffic.Answer = JsonSerializer.Serialize(new { code = 1, message = "ok", data });
        Kit.Init();
        kit.Load();
        Assert.DoesNotContain(kit.Host.Entries, entry => entry.Text.Contains("open sesame"));
    }

    [Fact]
    public void The_secret_is_never_logged_or_stored_in_plaintext()
    {
        using var kit = new Kit();
        string secret = kit.Services.Keys.ApiSecret;
        Kit.Init();
        kit.Load();
        kit.Run(CommonUserManager.Instance.GetUserInfoByIdAsync(["77"]));
        kit.Services.Configuration.Code = 2;
        kit.Restart();
        Kit.Init();
        kit.Load();
        kit.Restart();

        Assert.Contains(kit.Log, line => line.Contains("\"serverApiSecret\":\"***\""));
        Assert.DoesNotContain(kit.Log, line => line.Contains(secret));
        string[] files = Directory.GetFiles(kit.Persistent, "*", SearchOption.AllDirectories);
        Assert.Contains(files, file => file.Contains("CommonLog_"));
        // The current log file may still be open for writing.
        foreach (string file in files)
        {
            using var reader = new StreamReader(new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete));
            Assert.DoesNotContain(secret, reader.ReadToEnd());
        }

        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(kit.Persistent + "/commonData/config.key"));
    }

    private static List<string> LoadAgain(Kit kit)
    {
        var events = new List<string>();
        CommonDataSDK.InitConfig(() => events.Add("server"), _ => events.Add("local"), _ => events.Add("text"), () => events.Add("error"), 0);
        kit.Host.Step();
        return events;
    }
}
