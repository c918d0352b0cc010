/*
 * Covers the way of a native message to managed code: Messages.Send addresses a scene object by
 * name, the entry there parses the JSON, and the registered receiver gets the name and arguments.
 * The receiver records its calls, which the tests read after a host step. Two shorter tests check
 * the debug log and the JSON helper.
 */
using Engine.Hosting;
using Engine.Scene;
using Plugins.ORVKStageCommonSDK;

namespace ClientKit.Tests.Util;

public sealed class NativeCallbackTests
{
    [Fact]
    public void Messages_of_the_native_side_reach_the_receiver_until_it_is_unregistered()
    {
        using var host = new HeadlessHost();
        var manager = new ORVKFunCallbackManager();
        var receiver = new Receiver(new SceneObject("Target"));
        // Registering null must be harmless; the empty entry list at the end covers this too.
        manager.register(null);
        manager.register(receiver);

        // The empty text and "no json" cause no call. "fails" throws in the receiver, and "last"
        // proves that later messages still arrive. Missing args come as empty text.
        foreach (string text in (string[])["""{"name":"a","args":"{\"b\":1}"}""", "", "no json", """{"name":"fails"}""", """{"name":"last"}"""])
            Messages.Send("Target", "callVoidFun", text);
        host.Step();
        Assert.Equal(["a {\"b\":1}", "fails ", "last "], receiver.Calls);

        manager.unRegister("unknown");
        // Unregistering goes by the scene object's name and also removes that object, so the late
        // message finds no target.
        manager.unRegister("Target");
        Messages.Send("Target", "callVoidFun", """{"name":"late"}""");
        host.Step();
        Assert.Equal(3, receiver.Calls.Count);
        Assert.Null(SceneObject.Find("Target"));
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void The_debug_log_shows_what_is_dropped()
    {
        using var host = new HeadlessHost();
        ORVKStageCommonSDKLog.HandleDebugLogShow(true);
        // Calls the entry directly, without a scene object, which is why the receiver's target may
        // be null.
        new ORVKFunCallbackEntry(new Receiver(null)).callVoidFun("");
        Assert.Equal("ORVKFunCallbackEntry callVoidFun method or param is null!", host.Entries[^1].Text);
    }

    [Fact]
    public void The_json_library_is_found_beside_the_program()
    {
        string json = ORVKJSONHelper.SerializeObject(new Dictionary<string, int> { ["a"] = 1 });
        Assert.Equal("""{"a":1}""", json);
        Assert.Equal(1, ORVKJSONHelper.DeserializeObject<Dictionary<string, int>>(json)!["a"]);
    }

    private sealed class Receiver(SceneObject? target) : ORVKFunCallback
    {
        public List<string> Calls { get; } = [];

        public SceneObject? getSceneObject() => target;

        public void callVoidFun(ORVKFunMethodInfo methodInfo)
        {
            // Recorded before the throw, so the failing call counts among the three.
            Calls.Add($"{methodInfo.name} {methodInfo.args}");
            if (methodInfo.name == "fails")
                throw new InvalidOperationException();
        }
    }
}
