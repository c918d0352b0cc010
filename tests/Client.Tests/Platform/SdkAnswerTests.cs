/*
 * Checks how messages from the native SDK reach the game's handlers. A test registers handlers on
 * QuonSDK, calls the inherited Answer to send a callback text and step one frame, and compares the
 * lines the handlers added to received. Listen registers the shared account handler, whose answers
 * also change the current user. The last test replaces the inherited host with its own and
 * therefore sends and steps by hand.
 */
using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using KXSDK;
using KXSDK.Account;
using KXSDK.Interface;
using KXSDK.Internal;

namespace Client.Tests.Platform;

public sealed class SdkAnswerTests : SdkFixture
{
    /// <summary>
    /// Filled by the handlers while Answer steps the host. xUnit builds a new test class instance
    /// for each test, so lines do not carry over between tests, only between steps of one test.
    /// </summary>
    private readonly List<string> received = [];
    /// <summary>
    /// A property, not a field: Instance is looked up on each use, hence after the fixture has
    /// built the host and registered the recorder. A static field would be set once and shared by
    /// the tests of this class.
    /// </summary>
    private static QuonSDK sdk => QuonSDK.Instance;

    /// <summary>
    /// Each row holds the callback name, the text sent and the line its handler must write. The
    /// rows also fix the parsing: 1920.4 becomes 1920, the friend entry 5 is skipped, an empty
    /// share text means code 0, and "01" is true for AuthorizedCallback but false for
    /// OpenLauncherPrivacyCallback.
    /// </summary>
    [Fact]
    public void Each_callback_invokes_its_handler()
    {
        (string, string, string)[] answers =
        [
            ("ExitCallback", """{"code":0,"message":"ok"}""", "exit 0 ok"),
            ("PushTokenCallback", "t0ken", "push t0ken"),
            ("ReceiveNotificationCallback", """{"from":"Chat","title":"t","data":"{}","x_y":1}""", "notification Chat t {}"),
            ("UnreadMessageCallback", """{"serviceChannel":240,"msgCount":"3"}""", "unread AIHelp 3"),
            ("ShareCallback", "", "share 0 "),
            ("FriendsCallback", """{"code":1,"friends":[{"openId":"a"},5,{"openId":"b"}]}""", "friends 1 a b"),
            ("DeepLinkCallback", "app://x", "link app://x"),
            ("HeadsetCallback", "1", "headset True"),
            ("ScreenChangedCallback", """{"width":1080,"height":1920.4}""", "screen 1080 1920"),
            ("SilentModeCallback", "0", "silent False"),
            ("WebViewCallback", """{"code":10002,"message":null}""", "web 10002 "),
            ("RequestAuthorizationCallback", "2", "request False"),
            ("AuthorizedCallback", "01", "authorized True"),
            ("SafeVerifyCallback", """{"code":-1}""", "verify -1 "),
            ("OpenLauncherPrivacyCallback", "1", "privacy True"),
            ("OpenLauncherPrivacyCallback", "01", "privacy False"),
            ("ReginCodeCallback", """{"isEuropeanUnion":true}""", "region  True"),
            ("ReginCodeCallback", "no json", "region  False"),
            ("RedeemCodeCallback", """{"code":14201}""", "redeem 14201 "),
            ("AttributesCallback", """{"a":1}""", "attributes 1"),
            ("AttributesCallback", "[1]", "attributes "),
        ];
        // This pass runs before any handler is set. Answers without a handler must be dropped and
        // not kept for later, or the first comparison in the second pass would find extra lines.
        foreach (var (method, text, _) in answers)
            Answer(method, text);
        Assert.Empty(received);

        // Each handler writes its own first word, so an answer that reaches the wrong handler
        // shows in the text. Some handlers are registered alone, others are passed along with an
        // operation.
        sdk.AddExitHandler(result => received.Add($"exit {result.Code} {result.Message}"));
        sdk.AddPushDeviceTokenHandler(token => received.Add("push " + token));
        sdk.AddRecvNotificationHandler(data => received.Add($"notification {data.From} {data.Title} {data.Data}"));
        sdk.SetUnreadMessageCountHandler(data => received.Add($"unread {data.ServiceChannel} {data.MsgCount}"));
        sdk.ShareLink(ShareChannel.System, new KXLinkContent(), result => received.Add($"share {result.Code} {result.Message}"));
        sdk.Friends(SocialType.Facebook, result => received.Add($"friends {result.Code} {string.Join(" ", result.Friends!.Select(friend => friend.OpenId))}"));
        sdk.AddDeepLinkHandler(link => received.Add("link " + link));
        sdk.AddHeadsetConnectHandler(on => received.Add("headset " + on));
        sdk.AddScreenChangeHandler(size => received.Add($"screen {size.Width} {size.Height}"));
        sdk.AddSilentModeHandler(on => received.Add("silent " + on));
        sdk.ShowWebView("", hidden: false, "", result => received.Add($"web {result.Code} {result.Message}"));
        sdk.RequestAuthorization(0, on => received.Add("request " + on));
        sdk.Authorized(0, on => received.Add("authorized " + on));
        sdk.SafeVerify(VerifyType.Phone, canOtherVerify: false, result => received.Add($"verify {result.Code} {result.Message}"));
        sdk.OpenLauncherPrivacy(on => received.Add("privacy " + on));
        // Both rows for this callback give no region code, which is why their expected lines have
        // two spaces. The second argument comes from isEuropeanUnion.
        KXInternal.RegionCodeHandler = (code, isMember) => received.Add($"region {code} {isMember}");
        sdk.RedeemCode("", result => received.Add($"redeem {result.Code} {result.Message}"));
        // The row "[1]" is not an object, yet the handler must still run. The ?. lets a null
        // argument print as an empty value.
        sdk.GetReportBaseAttributes(KXReportType.BI, attributes => received.Add("attributes " + attributes?["a"]));
        foreach (var (method, text, expected) in answers)
        {
            Answer(method, text);
            // Comparing the whole list proves that one handler ran, and ran once. Rows that repeat
            // a callback also prove that its handler stays registered after the first answer.
            Assert.Equal([expected], received);
            received.Clear();
        }

        Answer("HeadsetCallback", "x");
        Answer("ReginCodeCallback", """{"regionCode":5}""");
        Assert.Empty(received);
        // The two answers just sent account for both exceptions. The count covers the host's log
        // so far, so it also shows that no table row, "no json" included, logged one.
        Assert.Equal(2, Host.Entries.Count(entry => entry.Kind == LogKind.Exception));
    }

    /// <summary>
    /// The rows run in order against one current user, given in the last column. A failed switch,
    /// or a bind without user data, leaves user 42 in place; a type without a name, 9, still brings
    /// in user 43; deleting the account or logging out clears the user even when the result carries
    /// one.
    /// </summary>
    [Fact]
    public void An_account_callback_updates_the_current_user()
    {
        Assert.Null(sdk.GetCurrentUser());
        Listen();
        (string, string, string, long?)[] answers =
        [
            ("0", """{"code":0,"message":"m","data":{"userId":"42","token":"t"}}""", "Login 0 m 42", 42),
            ("2", """{"code":10008,"message":"m"}""", "Switch 10008 m ", 42),
            ("\"Bind\"", """{"code":0,"message":"m"}""", "Bind 0 m ", 42),
            ("3", """{"code":0,"message":"m","data":[]}""", "Bind 0 m ", 42),
            ("9", """{"code":0,"message":"m","data":{"userId":43}}""", "9 0 m 43", 43),
            ("6", """{"code":0,"message":"m","data":{"userId":43}}""", "DeleteAccount 0 m 43", null),
            ("0", """{"code":0,"message":"m","data":{"userId":44,"loginType":10}}""", "Login 0 m 44", 44),
            ("\"Logout\"", """{"code":0,"message":"m"}""", "Logout 0 m ", null),
        ];
        foreach (var (type, result, expected, current) in answers)
        {
            // The type is pasted in as raw JSON, so 0 is sent as a number and "Bind" with its
            // quotes as a string; both forms must be understood.
            Answer("AccountCallback", $$"""{"type":{{type}},"result":{{result}}}""");
            Assert.Equal([expected], received);
            Assert.Equal(current, sdk.GetCurrentUser()?.UserId);
            received.Clear();
        }
    }

    /// <summary>
    /// Each text breaks one rule of the message, and then the whole message is ignored. An unknown
    /// type name is refused although an unknown number is accepted, and one bad entry in binds
    /// spoils the entire result.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("no json")]
    [InlineData("""{"result":{"code":0,"message":"m"}}""")]
    [InlineData("""{"type":0}""")]
    [InlineData("""{"type":0,"result":"text"}""")]
    [InlineData("""{"type":"Unheard","result":{"code":0,"message":"m"}}""")]
    [InlineData("""{"type":0,"result":{"code":"x","message":"m"}}""")]
    [InlineData("""{"type":0,"result":{"code":0,"message":null}}""")]
    [InlineData("""{"type":0,"result":{"code":0,"message":"m","data":{"userId":null}}}""")]
    [InlineData("""{"type":0,"result":{"code":0,"message":"m","data":{"status":"Gone"}}}""")]
    [InlineData("""{"type":0,"result":{"code":0,"message":"m","data":{"binds":[{"bindType":20},{"bindType":"Facebook"}]}}}""")]
    public void A_malformed_account_callback_changes_nothing(string text)
    {
        // A user is set beforehand so that clearing or replacing it would be noticed; Assert.Same
        // also rejects a copy with equal contents.
        var user = new KXUser();
        KXInternal.CurrentUser = user;
        Listen();
        Answer("AccountCallback", text);
        Assert.Empty(received);
        Assert.Same(user, sdk.GetCurrentUser());
    }

    [Fact]
    public void A_login_result_includes_the_bound_accounts()
    {
        // Using sdk before Answer matters: the first access to Instance sets up the object that
        // receives the callbacks.
        Assert.Null(sdk.GetCurrentUser());
        Answer("AccountCallback", """
            {"type":0,"result":{"code":0,"message":"m","data":{"userId":42,"token":"t","tokenTimeout":"9","status":2,"isNew":1,
            "serverTs":5,"lastRevokeTs":6,"loginType":"Guest",
            "binds":[7,{"id":1,"name":"n"},{"bindType":300,"unionId":"u","openid":"o","accessToken":{"a":1}},{"bindType":20,"email":"e"}]}}}
            """);
        KXUser user = sdk.GetCurrentUser()!;
        // The text "9" is converted to a number, status 2 and the name "Guest" to enum values,
        // while the number 1 does not count as true for isNew.
        Assert.Equal((42, "t", 9, AccountStatus.Deleting, false, 5, 6, LoginType.Guest),
            (user.UserId, user.Token, user.Timeout, user.Status, user.IsNew, user.ServerTs, user.LastRevokeTs, user.LoginType));
        Assert.StartsWith("""{"userId":42,"token":"t",""", user.RawData);
        // The entry 7 is skipped because it is no object, and the entry without a bindType is
        // filed under "0".
        Assert.Equal(["0", "300", "20"], user.Binds.Keys);
        Assert.Equal("SocialUser{id=1, name=n, email=, avatar=, accessToken=}", user.Binds["0"].ToString());
        Assert.Equal(("u", "o"), (Assert.IsType<KXWxUser>(user.Binds["300"]).UnionId, ((KXWxUser)user.Binds["300"]).Openid));

        // The native side translates a social type to a bind type, and the recorder returns this
        // number whatever type is asked for. With 20 the lookup finds the entry "20"; with 21
        // there is none.
        Sdk.Answers["social2BindType"] = 20;
        Assert.Equal("e", user.GetBindInfo(SocialType.Google)!.Email);
        Sdk.Answers["social2BindType"] = 21;
        Assert.False(user.IsBound(SocialType.Facebook));
    }

    [Fact]
    public void Tokens_in_callbacks_are_masked_in_the_log()
    {
        // Logging the result and its user puts their ToString output under test too, besides the
        // log line of the callback itself.
        sdk.AddAccountHandler((type, result) => Log.Info($"{type} {result} {result.User}"));
        Answer("AccountCallback",
            """{"type":0,"result":{"code":0,"message":"m","data":{"token":"s3cret","binds":[{"bindType":20,"accessToken":"s3cret"}]}}}""");
        Answer("PushTokenCallback", "s3cret");
        // These three checks prove that the lines were written at all; without them the last check
        // would also pass on an empty log.
        Assert.Contains(Host.Entries, entry => entry.Text.StartsWith("AccountCallback: {\"type\":0"));
        Assert.Contains(Host.Entries, entry => entry.Text == "PushTokenCallback: ***");
        Assert.Contains(Host.Entries, entry => entry.Text.StartsWith("Login KXResult{code=0, message=m}"));
        Assert.DoesNotContain(Host.Entries, entry => entry.Text.Contains("s3cret"));
    }

    [Fact]
    public void The_sdk_answers_although_another_thread_was_the_first_to_use_it()
    {
        // The fixture has used the SDK; a new world has not.
        Host.Dispose();
        // The recorder has to be registered again for this host. After the test the fixture
        // disposes the old Host a second time, which must be harmless.
        using var host = new HeadlessHost();
        NativeRecorder.Register<INativeSdk>("com.quon.sdk.stage.StageBridge");
        // Whether this access throws is of no interest, but an exception left uncaught on a thread
        // would end the test process. Join makes sure that the other thread really came first.
        var thread = new Thread(() => Record.Exception(() => QuonSDK.Instance));
        thread.Start();
        thread.Join();
        host.Step();
        bool isAnswered = false;
        QuonSDK.Instance.Init(_ => isAnswered = true);
        // Answer cannot be used here, as it steps the disposed Host.
        Messages.Send("KXSDKCallback", "InitCallback", """{"code":0,"message":""}""");
        host.Step();
        Assert.True(isAnswered);
    }

    /// <summary>
    /// Writes the user of the result, not the current user, so a line ends in a space when the
    /// result has none.
    /// </summary>
    private void Listen() => sdk.AddAccountHandler((type, result) => received.Add($"{type} {result.Code} {result.Message} {result.User?.UserId}"));
}
