/*
 * Runs both bridges in each direction against recorded native managers. Calls from the game go
 * through gameCallSdk and are read back with Take. Calls from the native side arrive either
 * through the registered proxy, which Ask invokes on another thread, or as scene messages, which
 * SendAll sends and delivers. Both game classes pass what they get to Reply, which records it and
 * echoes or throws. The remaining tests cover the chat records, language codes and the Android
 * dependency line.
 */
using Engine.Application;
using Engine.Hosting;
using Engine.Native;
using Engine.Scene;
using Plugins.ORVKChatSDKV2;
using Plugins.ORVKChatSDKV2.Android;
using Plugins.ORVKPictureSDK;

namespace Client.Tests.Platform;

/// <summary>Covers the chat and picture upload SDK bridges, which are nearly identical.</summary>
public sealed class SdkBridgeTests : IDisposable
{
    /// <summary>
    /// Field initializers run from top to bottom, so the host exists before the recorders register.
    /// </summary>
    private readonly HeadlessHost host = new();
    private readonly NativeRecorder chat = NativeRecorder.Register<INativeCalls>("com.pluv.platform.chat.data.manager.ChatSDKManager");
    private readonly NativeRecorder picture = NativeRecorder.Register<INativeCalls>("com.pluv.platform.picture.PictureSDKManager");
    private readonly List<string> received = [];

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Describes the native methods that both managers share. Recorded calls start with these
    /// names, so renaming one breaks the expected strings.
    /// </summary>
    public interface INativeCalls
    {
        void registerSDKCallGameInstance(NativeProxy game);
        string? gameCallSdk(NativeObject? activity, string method, string? json);
    }

    [Fact]
    public void The_game_calls_the_chat_and_is_called_back()
    {
        ORVKChatSDKV2API api = ORVKChatSDKV2API.Instance;
        // Version and SHA are answered without a native call, as the empty record shows. The match
        // is case-sensitive: "GetSDKVersion" below goes to the native side.
        Assert.Equal("""{"sdkVersion":"v2.2.17"}""", api.gameCallSdk("getSDKVersion", null));
        Assert.Matches("^{\"SHA\":\"[0-9a-f]{40}\"}$", api.gameCallSdk("getSDKSHA", ""));
        Assert.Empty(chat.Take());
        chat.Answers["gameCallSdk"] = "answer";
        Assert.Equal("answer", api.gameCallSdk("GetSDKVersion", "{}"));
        api.registerSDKCallGameInstance(null);
        // The first argument is the activity, which is null here. Registering a null game still
        // hands a proxy to the native side.
        Assert.Equal(["gameCallSdk(null, GetSDKVersion, {})", "registerSDKCallGameInstance(com.pluv.platform.chat.data.stage.comm.StageFunCall)"],
            chat.Take());
        // Until a game is registered, the proxy answers with an empty JSON object.
        Assert.Equal("{}", Ask(chat, "early"));
        api.registerSDKCallGameInstance(new ChatGame(received));
        // The chat bridge turns empty and null answers into "{}", and an exception in the game
        // into null.
        Assert.Equal(["x", "{}", "{}", null], ((string?[])["x", "", null, "fails"]).Select(answer => Ask(chat, answer)));
        Assert.Single(SceneObject.FindAll<Plugins.ORVKChatSDKV2.ORVKStagePlayer>());

        ORVKSDKLog.DEBUG = true;
        received.Clear();
        SendAll("[Temp]ORVKChatSDKSceneObject");
        // The empty and the unreadable message do not reach the game. The call that throws is
        // recorded first, and the message after it still arrives.
        Assert.Equal(["a fails", "b {\"token\":\"s3cret\"}"], received);
        string log = string.Join("\n", host.Entries.Select(entry => entry.Text));
        Assert.Contains("ORVKStagePlayer callVoidFun method and param is null!", log);
        Assert.Contains("fromJson err:", log);
        Assert.Contains("ORVKStagePlayer callVoidFun err:", log);
        // The game received the token in clear text above; only the log must hide it.
        Assert.DoesNotContain("s3cret", log);
    }

    [Fact]
    public void The_picture_sdk_gets_results_unchanged_and_logs_only_when_enabled()
    {
        ORVKPictureSDKAPI api = ORVKPictureSDKAPI.Instance;
        Assert.Equal("""{"sdkVersion":"v2.2.9"}""", api.gameCallSdk("getSDKVersion", null));
        api.registerSDKCallGameInstance(null);
        Assert.Equal("{}", Ask(picture, "early"));
        api.registerSDKCallGameInstance(new PictureGame(received));
        // Unlike the chat bridge, this one passes empty and null answers through as they are.
        Assert.Equal(["x", "", null], ((string?[])["x", "", null]).Select(answer => Ask(picture, answer)));
        SendAll("[Temp]ORVKPictureSDKSceneObject");
        Assert.Equal("b {\"token\":\"s3cret\"}", received[^1]);
        // Has to come before EnableLog: even the failing messages of SendAll leave no entry while
        // logging is off.
        Assert.Empty(host.Entries);

        ORVKPictureSDKLog.EnableLog(true);
        api.gameCallSdk("m", """{"token":"s3cret"}""");
        // The time has seven decimals, and the token is masked inside the logged parameter.
        Assert.Matches("""^\[\d\d:\d\d:\d\d\.\d{7}\]-\[ORVKPictureSDK\]:gameCallSdk : methodName = m --- jsonParam = {"token":"\*\*\*"}$""",
            Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void Chat_records_convert_to_and_from_json()
    {
        // The member is created without an alliance; putting it into one fills in the alliance id,
        // short name and the rest seen in the JSON.
        var member = new ORVKUserInfo("1", "n", "h", 5, cityLevel: 9);
        string json = ORVKAllianceInfo.toJson(new ORVKAllianceInfo("a", "A", [member]))!;
        Assert.Equal("""
            {"allianceId":"a","allianceShortName":"A","allianceMembers":[{"userId":"1","userName":"n","headPicUrl":"h","lastUpdateTime":-1,
            "serverId":0,"cityLevel":9,"language":19,"lordLevel":0,"allianceId":"a","allianceShortName":"A","allianceRank":5,"extraUserInfo":""}]}
            """.ReplaceLineEndings(""), json);
        Assert.Equal("A", member.allianceShortName);
        Assert.Equal(9, Json.Read<ORVKAllianceInfo>(json)!.allianceMembers[0].cityLevel);
        // Keys missing from the text keep their defaults, so only isRightAngleAvatar comes from
        // the input.
        Assert.Equal("""{"isBackButtonLeftBottom":0,"isRightAngleAvatar":0,"isShowSubTab":1,"isHorizontalLayout":1}""",
            ORVKGameConfig.toJson(ORVKGameConfig.fromJson("""{"isRightAngleAvatar":0}""")));
        // 5000000000 exceeds the int range and must not make the array fail; an empty object still
        // yields a message.
        Assert.Equal(["a", null],
            ORVKMessage.fromJsonArray("""[{"recieverUserId":"a","sendLocalTime":5000000000},{}]""")!.Select(message => message.recieverUserId));
        foreach (string? text in (string?[])[null, "", "no json"])
            Assert.Equal((null, null, null), (ORVKMessage.fromJsonArray(text), ORVKGameConfig.fromJson(text), ORVKClickExtraInfo.fromJson(text)));
        Assert.Null(ORVKAllianceInfo.toJson(null));
    }

    [Fact]
    public void Language_codes_default_to_english()
    {
        // The cast passes a number that has no code of its own, which falls back to "en".
        Assert.Equal(("zh_TW", "en"), (StringEnum.GetValue(ORVKLanguage.ZH_TW), StringEnum.GetValue((ORVKLanguage)99)));
    }

    [Fact]
    public void The_android_dependency_line_includes_the_sdk_version()
    {
        // The four leading spaces are part of the value.
        Assert.Equal("    implementation \"com.pluv.android.platform:ChatUISDK:2.2.11\"", AndroidChatUIVersion.GetGradleImportStr);
    }

    /// <summary>
    /// Plays the native side calling from its own thread. A game or null must have been registered
    /// before, or there is no proxy to invoke. The result starts as "" so that a null can only come
    /// from the call.
    /// </summary>
    private static string? Ask(NativeRecorder sdk, string? answer)
    {
        string? result = "";
        var thread = new Thread(() => result = sdk.Game!.Invoke<string>("callStringFun", "method", answer));
        thread.Start();
        thread.Join();
        return result;
    }

    private void SendAll(string name)
    {
        // The last methodParam is JSON within a JSON string, hence its escaped quotes. One step
        // delivers the four messages.
        foreach (string text in (string[])["", "no json", """{"methodName":"a","methodParam":"fails"}""",
            """{"methodName":"b","methodParam":"{\"token\":\"s3cret\"}"}"""])
            Messages.Send(name, "callVoidFun", text);
        host.Step();
    }

    private static string? Reply(List<string> received, string method, string? param)
    {
        // Recorded before the throw, so that a failing call can be seen in the list.
        received.Add($"{method} {param}");
        return param == "fails" ? throw new InvalidOperationException() : param;
    }

    private sealed class ChatGame(List<string> received) : ORVKChatSDKCallGameAPI
    {
        public override string? sdkCallGameAPI(string methodName, string jsonParam) => Reply(received, methodName, jsonParam);
    }

    private sealed class PictureGame(List<string> received) : ORVKPictureSDKCallGameAPI
    {
        public override string? sdkCallGameAPI(string methodName, string jsonParam) => Reply(received, methodName, jsonParam);
    }
}
