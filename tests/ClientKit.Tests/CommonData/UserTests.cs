using Engine.Application;
using Plugins.ORVKCommonDataSDK;
using Plugins.OrvkUtilSDK;

namespace ClientKit.Tests.CommonData;

public sealed class UserTests
{
    private const string Details = "/v2/chat/user/detail_info_list_get";

    private static CommonUserManager Users => CommonUserManager.Instance;

    [Fact]
    public void An_unknown_user_is_a_placeholder_until_the_service_answers()
    {
        using var kit = new Kit();
        Kit.Init();
        // The first screen asks for names before the configuration has brought the secret that signs the request.
        kit.Services.Configuration.Traffic.Hold();
        CommonDataSDK.InitConfig(null, null, null, null, 0);
        var updated = new List<string?>();
        Users.RegisterOnUpdateAction("chat", users => updated.AddRange(users.Select(user => user.userName).Where(name => name == "Ann")));
        Users.RegisterOnUpdateAction("chat", _ => throw new InvalidOperationException());
        Users.RegisterOnUpdateAction("chat", users => updated.AddRange(users.Select(user => user.userId).Where(id => id == "77")));
        Assert.Equal(("77", 0), (Users.GetUserInfoById4UI("77", false)!.userId, Users.GetUserInfoById4UI("77", false)!.lastUpdateTime));
        kit.Host.Step(frames: 3);
        kit.Services.Configuration.Traffic.Release();
        kit.Host.WaitUntil(() => updated.Count == 2);

        Assert.Equal(["Ann", "77"], updated);
        Assert.Equal(("Ann", "Ann"), (Users.GetUserNameByCache("77"), CommonDataDBManager.Instance.GetUserData("77")!.userName));
        Assert.Equal("""{"appId":"quon","userIdList":["77"]}""", Assert.Single(DetailRequests(kit)));
    }

    [Fact]
    public void A_list_lookup_keeps_the_order_and_requests_each_unknown_user_once()
    {
        using Kit kit = StartedKit();
        CommonDataDBManager.Instance.ReplaceOrInsertUserInfos([new UserInfo("43"), new UserInfo("44"), new UserInfo("45") { lastUpdateTime = 3 }]);
        Assert.Equal(["77", "43", "77", "44", "45"], Users.GetUserInfoByIds(["77", "", "43", "77", "44", "45"]).Select(user => user.userId));
        Assert.Empty(Users.GetUserInfoByIds(null));
        kit.Host.WaitUntil(() => DetailRequests(kit).Count == 2);
        Assert.Equal(["""["43","44"]""", """["77"]"""], DetailRequests(kit).Select(body => body[body.IndexOf('[')..^1]).Order());
    }

    [Fact]
    public void A_stored_user_is_read_from_the_database_only_once()
    {
        using Kit kit = StartedKit();
        CommonDataDBManager.Instance.ReplaceOrInsertUserInfo(new UserInfo("5") { userName = "Eve", lastUpdateTime = 3 });
        UserInfo? first = Users.GetUserInfoById4UI("5", false);
        Assert.Equal("Eve", first!.userName);
        Assert.Same(first, Users.GetUserInfoById4UI("5", false));
        kit.Services.Users.Destroyed["5"] = 1;
        Users.UpdateDestroyUserList();
        kit.Host.WaitUntil(() => first.Destroyed);
    }

    [Fact]
    public void The_async_lookup_fetches_missing_users()
    {
        using Kit kit = StartedKit();
        CommonDataDBManager.Instance.ReplaceOrInsertUserInfo(new UserInfo("5") { userName = "Eve", lastUpdateTime = 3 });
        Dictionary<string, UserInfo>? found = kit.Run(Users.GetUserInfoByIdAsync(["77", "5", "77", "nobody"]));
        Assert.Equal(["5 Eve", "77 Ann"], found!.Select(pair => $"{pair.Key} {pair.Value.userName}").Order());
        Assert.Single(DetailRequests(kit));
        Assert.Null(kit.Run(Users.GetUserInfoByIdAsync([])));
        Assert.Null(kit.Run(Users.GetUserInfoReq(true, ["nobody"])));
        Assert.Contains(kit.Host.Entries, entry => entry.Text.Contains("count = 0!"));
    }

    [Theory]
    [InlineData("{}")]
    [InlineData("""{"gone":null}""")]
    [InlineData("""{"gone":{}}""")]
    [InlineData("""{"gone":{"userId":"stranger"}}""")]
    public void A_listener_that_looks_up_an_unknown_user_does_not_start_a_loop(string data)
    {
        using Kit kit = StartedKit();
        kit.Services.Users.Traffic.Answer = $$"""{"code":1,"message":"","data":{{data}}}""";
        Users.RegisterOnUpdateAction("names", users =>
        {
            // The player's own record may still arrive from start-up.
            if (!users.Exists(user => user.userId == "42"))
                ShowNames().Forget();
        });
        Users.GetUserNameById("gone");
        kit.Host.WaitUntil(() => DetailRequests(kit).Count > 0 && HttpHelper.CURR_HTTP_COUNT == 0);
        kit.Host.Step(frames: 3);
        kit.Host.WaitUntil(() => HttpHelper.CURR_HTTP_COUNT == 0);
        Assert.Single(DetailRequests(kit));

        static async Task ShowNames()
        {
            Users.GetUserNameById("gone");
            await Await.NextFrame();
            Users.GetUserNameById("gone");
        }
    }

    [Theory]
    [InlineData("\"vipLevel\":null")]
    [InlineData("\"vipLevel\":3.0")]
    [InlineData("\"vipLevel\":[]")]
    [InlineData("\"lastUpdateTime\":1.7E12")]
    [InlineData("\"extra\":\"\\ud83d\"")]
    public void A_carelessly_written_value_costs_no_names(string member)
    {
        using Kit kit = StartedKit();
        string users = $$"""{"77":{"userId":"77","userName":"Ann",{{member}}},"78":{"userId":"78","userName":"Bob"},"79":7}""";
        kit.Services.Users.Traffic.Answer = $$"""{"code":1.0,"message":"","data":{{users}}}""";
        kit.Run(Users.GetUserInfoReq(filterRequestIng: true, ["77", "78", "79"]));
        Assert.Equal(("Ann", "Bob"), (Users.GetUserNameByCache("77"), Users.GetUserNameByCache("78")));
    }

    [Fact]
    public void Lookups_in_every_frame_retry_unknown_users_together_every_two_seconds()
    {
        using Kit kit = StartedKit();
        kit.Services.Users.Traffic.Answer = "<html>";
        // The start has looked up the player.
        kit.Host.Step(2);
        // Time stands still meanwhile, however slow the replies are.
        Assert.True(SpinWait.SpinUntil(() => LookUp(seconds: 0) && kit.Host.Entries.Count(entry => entry.Kind == LogKind.Exception) == 2, 30_000));
        LookUp(seconds: 1.9f);
        LookUp(seconds: 0.2f);
        kit.Host.WaitUntil(() => HttpHelper.CURR_HTTP_COUNT == 0);
        Assert.Equal(2, DetailRequests(kit).Count);

        kit.Services.Users.Traffic.Answer = null;
        kit.Host.WaitUntil(() => LookUp(seconds: 0) && Users.GetUserNameByCache("78").Length > 0);
        Assert.Equal("Ann", Users.GetUserNameByCache("77"));
        Assert.EndsWith("""["77","78"]}""", DetailRequests(kit)[2]);

        bool LookUp(float seconds)
        {
            Users.GetUserNameById("77");
            Users.GetUserNameById("78");
            kit.Host.Step(seconds);
            return true;
        }
    }

    [Fact]
    public void Senders_with_newer_records_are_fetched_except_the_current_player()
    {
        using Kit kit = StartedKit();
        CommonDataDBManager.Instance.ReplaceOrInsertUserInfos([new UserInfo("77") { lastUpdateTime = 5 }, new UserInfo("78") { lastUpdateTime = 5 }]);
        Users.HandleMessageinfoSenderinfo(null);
        Users.HandleMessageinfoSenderinfo([null, Sender("42", 99), Sender("77", 5), Sender("78", 6)]);
        kit.Host.WaitUntil(() => DetailRequests(kit).Count == 1);
        Assert.EndsWith("""["78"]}""", DetailRequests(kit)[0]);

        static BasicUserInfo Sender(string id, long time) => new() { userId = id, updateTime = time };
    }

    [Fact]
    public void Destroyed_accounts_are_fetched_and_marked_in_the_store()
    {
        using var kit = new Kit();
        kit.Services.Users.Destroyed["77"] = 1;
        kit.Services.Users.Destroyed["78"] = 2;
        kit.Services.Users.UpdateTime = 9;
        Kit.Init();
        CommonDataDBManager.Instance.ReplaceOrInsertUserInfo(new UserInfo("77"));
        Assert.False(Users.IsDestoryUser("77"));
        kit.Load();
        kit.Host.WaitUntil(() => CommonDataDBManager.Instance.GetUserData("77")!.Destroyed);
        Assert.Equal((true, false, false), (Users.IsDestoryUser("77"), Users.IsDestoryUser("78"), Users.IsDestoryUser(null)));
        Assert.Null(CommonDataDBManager.Instance.GetUserData("78"));
        Assert.Equal("9", Preferences.GetText("quon_42_previousSyncTime"));
    }

    [Fact]
    public void The_cache_protects_the_current_players_record_and_sync_time()
    {
        using Kit kit = StartedKit();
        Users.SetCurrentUser(new UserInfo("42") { userName = "me", userLanguage = "zh", previousSyncTime = 9 });
        Users.SetCurrentUser(new UserInfo("42") { userName = "me again", userLanguage = "zh", previousSyncTime = 5 });
        UserInfo me = Users.GetCurrentUser()!;
        Assert.Equal(("me again", 9, "zh"), (me.userName, me.previousSyncTime, Users.GetCurrentUserLang()));
        Users.UpdateUserInfoInMemory(new UserInfo("42") { userName = "somebody" }, false);
        Users.UpdateUserInfoInMemoryDontAdd2Cache(new UserInfo("77"), true);
        Assert.Equal(("me again", ""), (Users.GetUserNameByCache("42"), Users.GetUserNameByCache("77")));
        Users.UpdateUserInfoInMemory(new UserInfo("42") { userName = "new" }, true);
        Assert.True(me.dirty);
    }

    /// <summary>Returns a client that has loaded its configuration and finished its start-up requests.</summary>
    private static Kit StartedKit()
    {
        var kit = new Kit();
        Kit.Init();
        kit.Load();
        kit.Host.WaitUntil(() => Preferences.Has("quon_42_previousSyncTime") && Plugins.OrvkUtilSDK.HttpHelper.CURR_HTTP_COUNT == 0);
        return kit;
    }

    // Ignores requests for the player's own record, which start-up may make before that record is stored.
    private static List<string> DetailRequests(Kit kit) =>
        [.. kit.Services.Users.Traffic.Calls.Where(call => call.Path == Details && !call.Body.Contains("\"42\"")).Select(call => call.Body)];
}
