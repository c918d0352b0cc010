/*
 * Puts two chat speakers side by side, each with its own session, so that a line said by one can
 * be seen arriving at the other. Build makes the speakers and then loads the configuration, whose
 * callback Connect shows the names and opens both connections. From then on OnFrame only checks
 * for timeouts. OnDestroyed lets the speakers leave before it shuts down the SDK that they share.
 */
using System.Collections;
using Engine.Application;
using Plugins.ORVKCommonDataSDK;

namespace Outpost;

/// <summary>The player and a friend in one window, each with a session at the gateway.</summary>
public sealed class ChatPanel : Panel, IToured
{
    private const string AppId = "quon", Player = "42", Friend = "78", ListenerName = "Outpost";

    /// <summary>
    /// Empty until Build has run, so the loops over it are harmless before that.
    /// </summary>
    private Speaker[] speakers = [];

    public override void Build(Stack body)
    {
        Stack sides = body.Sides().Growing();
        speakers = [new Speaker(sides, Look.Green, new ClientSession(), Player), new Speaker(sides, Look.Blue, new FriendSession(), Friend)];
        CommonDataSDK.Init(AppId, DeviceUtils.GetDeviceInfo(), Player, serverId: 1, serverType: 0, DomainType: 0);
        // The configuration names the gateway. If its service doesn't answer, the saved copy is used.
        CommonDataSDK.InitConfig(Connect, null, null, Connect, 0);
    }

    public IEnumerator Tour()
    {
        yield return Wait.Until(() => speakers.All(speaker => speaker.IsOnline));
        speakers[0].Say("Hello");
        yield return AllHave(1);
        Log.Info("The chat has delivered a line");

        const int manyLines = 50;
        ScrollView[] lists = SceneObject.GetAllBelow<ScrollView>();
        // Starts at 1 because "Hello" is already the first line: 49 more make 50.
        for (int i = 1; i < manyLines; i++)
            speakers[1].Say("Line " + i);
        yield return AllHave(manyLines);
        // Y is 1 at the oldest line and 0 at the newest. The first list is the player's, who now
        // reads at the top while the friend stays at the end.
        lists[0].Position = Vector2.One;
        yield return null;
        speakers[1].Say("A line that the reader doesn't see yet");
        yield return AllHave(manyLines + 1);
        if (lists[0].Position.Y < 0.99f || lists[1].Position.Y > 0.01f)
            Log.Error($"A new line has moved the reader to {lists[0].Position.Y} and the writer to {lists[1].Position.Y}");
        speakers[0].Say("An answer");
        yield return AllHave(manyLines + 2);
        if (lists[0].Position.Y > 0.01f)
            Log.Error($"The player's own line is out of sight, at {lists[0].Position.Y}");
    }

    // The layout follows in the frame after the text.
    private IEnumerator AllHave(int lines)
    {
        // Both speakers count each line, whoever said it, so the expected number is the total of
        // the conversation.
        yield return Wait.Until(() => speakers.All(speaker => speaker.DeliveredLines == lines));
        yield return null;
        yield return null;
    }

    protected override void OnFrame()
    {
        foreach (Speaker speaker in speakers)
            speaker.CheckTimeout();
    }

    protected override void OnDestroyed()
    {
        foreach (Speaker speaker in speakers)
            speaker.Leave();
        // Reopening the panel reloads the configuration.
        CommonDataSDK.Destroy();
    }

    private void Connect()
    {
        // The configuration may arrive after the panel has closed. A destroyed component equals
        // null, and connecting then would open sessions that nobody leaves.
        if (this == null)
            return;
        CommonUserManager.Instance.RegisterOnUpdateAction(ListenerName, _ => ShowNames());
        // Shows the names known so far, since the listener only hears of later updates.
        ShowNames();
        foreach (Speaker speaker in speakers)
            speaker.Connect();
    }

    private void ShowNames()
    {
        foreach (Speaker speaker in speakers)
            speaker.ShowNames();
    }
}
