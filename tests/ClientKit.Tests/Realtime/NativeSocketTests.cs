/*
 * Checks the wrapper around the native websocket, with Manager in the place of the native class.
 * initWsCommonSDK passes its arguments and the name of a receiver object to Manager and registers
 * an Observer. Notifications then come back either as engine messages to that object, delivered by
 * host.Step, or directly through ORVKWsCommoniOSInterface. Both tests compare what the observer
 * receives, and the second also reads the log.
 */
using Engine.Hosting;
using Engine.Native;
using Engine.Scene;
using Plugins.ORVKStageCommonSDK;
using Plugins.ORVKWsCommonSDK;

namespace ClientKit.Tests.Realtime;

public sealed class NativeSocketTests
{
    [Fact]
    public void The_native_websocket_notifies_the_last_registered_observer()
    {
        using var host = new HeadlessHost();
        var manager = new Manager();
        NativeSide.Register("com.quon.wscommon.CommonWsManager", () => manager);
        // This test has registered no observer yet, and the notification must pass without an
        // exception.
        ORVKWsCommoniOSInterface.orvkNetiOSNotifyLoginResult("nobody");
        Observer first = new(), last = new();
        ORVKWsCommonSDK sdk = ORVKWsCommonSDK.Instance;
        sdk.initWsCommonSDK("app", "device", 1, 2, "alliance", 3, 4, 5, "en", "extra", first);
        // This role id is larger than an int can hold (2,147,483,647), so it arrives whole only if
        // every step keeps it as a long.
        sdk.initWsCommonSDK("app", "device", 1, 20_000_000_000, "alliance", 3, 4, 5, "en", "extra", last);
        Assert.Equal("app device 1 20000000000 alliance 3 4 5 en extra [Temp]WsSDKObject", manager.Started);

        // Four messages bring three calls: of the two spellings that differ in their first letter,
        // just one reaches notifyLoginResult.
        foreach (string name in (string[])["notifyWsMessage", "NotifyLoginResult", "notifyLoginResult", "notifyCloseResult"])
            Messages.Send("[Temp]WsSDKObject", "callVoidFun", $$"""{"name":"{{name}}","args":"x"}""");
        host.Step();
        ORVKWsCommoniOSInterface.orvkNetiOSNotifyNotifyWsMessage("direct");
        Assert.Equal(["message x", "login x", "close x", "message direct"], last.Received);
        Assert.Empty(first.Received);
        sdk.closeCommonWs();
        Assert.Equal("closed", manager.Started);
        Assert.Equal("v2.0.64", sdk.GetVersion());
    }

    [Fact]
    public void Tokens_passed_to_and_from_the_native_websocket_are_masked_in_the_log()
    {
        using var host = new HeadlessHost();
        NativeSide.Register("com.quon.wscommon.CommonWsManager", () => new Manager());
        ORVKStageCommonSDKLog.HandleDebugLogShow(true);
        const string json = """{"notifyToken":"sesame"}""";
        var observer = new Observer();
        ORVKWsCommonSDK.Instance.initWsCommonSDK("app", "device", 1, 2, "alliance", 3, 4, 5, "en", json, observer);
        ORVKWsCommoniOSInterface.orvkNetiOSNotifyLoginResult(json);
        Assert.Equal(["login " + json], observer.Received);
        // One line is for the extra data going in and one for the login result coming back; the
        // observer itself still gets the real token.
        Assert.Equal(2, host.Entries.Count(entry => entry.Text.EndsWith("""{"notifyToken":"***"}""")));
        Assert.DoesNotContain(host.Entries, entry => entry.Text.Contains("sesame"));
    }

    private sealed class Manager
    {
        public string Started { get; private set; } = "";

        /// <summary>
        /// Joins the arguments in the order received, so swapped arguments change the text.
        /// </summary>
        public void initCommonWs(NativeObject? activity, string appId, string deviceId, int serverId, long roleId, string allianceId, int allianceRank,
            int cityLevel, int lordLevel, string userLanguage, string userExtra, string receiver) =>
            Started = $"{appId} {deviceId} {serverId} {roleId} {allianceId} {allianceRank} {cityLevel} {lordLevel} {userLanguage} {userExtra} {receiver}";

        public void closeCommonWs() => Started = "closed";
    }

    private sealed class Observer : ORVKWsNotificationObserver
    {
        public List<string> Received { get; } = [];

        public void notifyWsMessage(string msg) => Received.Add("message " + msg);

        public void notifyLoginResult(string result) => Received.Add("login " + result);

        public void notifyCloseResult(string result) => Received.Add("close " + result);
    }
}
