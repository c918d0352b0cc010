/*
 * Shows a running log of what the player says, what the game server answers and how the connection
 * changes. Say adds the player's line, sends it and starts a timer; Hear stops the timer and adds
 * the answer. Report adds a line for a change of state, while OnFrame keeps the heading and the
 * button in step with the connection. GameServer is static and outlives the panel, so the two
 * event handlers must be removed on closing.
 */
using System.Collections;
using Engine.Text;
using QUONNetwork;

namespace Outpost;

/// <summary>Sends the player's text to the game server and shows the echo.</summary>
public sealed class ConnectionPanel : Panel
{
    private const int MaxLines = 200;
    private const float SlowAfterSeconds = 3;

    private readonly Queue<string> lines = [];
    private Label? state, key, talk;
    private EndFollower? end;
    /// <summary>
    /// Null at first, which equals neither true nor false, so the first frame fills in the texts.
    /// </summary>
    private bool? wasConnected;
    private Routine? timeout;

    public override void Build(Stack body)
    {
        Stack card = body.Card().Growing();
        Stack head = card.Row();
        state = head.Text("").Growing();
        // Keeps the button's label, because the caption changes with the connection.
        key = head.Button("", Change, Look.Blue).Sized(240, 0).SceneObject.GetBelow<Label>();
        talk = card.Scroll(growsUp: true).Text("", anchor: TextAnchor.UpperLeft);
        talk.Markup = false;
        end = talk.SceneObject.GetAbove<EndFollower>();
        card.Field("Say something to the server", Say);
        GameServer.Answered += Hear;
        GameServer.StateChanged += Report;
    }

    protected override void OnFrame()
    {
        bool isConnected = GameServer.IsConnected;
        if (isConnected == wasConnected)
            return;
        wasConnected = isConnected;
        state!.Text = isConnected ? $"Connected to {GameServer.Address}" : "Not connected";
        key!.Text = isConnected ? "Disconnect" : "Connect";
    }

    protected override void OnDestroyed()
    {
        GameServer.Answered -= Hear;
        GameServer.StateChanged -= Report;
    }

    private static void Change()
    {
        if (GameServer.IsConnected)
            GameServer.Disconnect();
        else
            GameServer.Connect();
    }

    private void Say(string text)
    {
        // Goes to the end first, so that the player sees the new line even after scrolling up, and
        // Add may trim old ones.
        end!.GoToEnd();
        Add("You: " + text);
        if (!GameServer.IsConnected)
        {
            Add("Nobody hears you without a connection.");
            return;
        }

        GameServer.Say(text);
        // Replaces a timer that is still running, so after several quick texts only the last one
        // can report silence.
        RestartRoutine(ref timeout, ReportSilence());
    }

    private IEnumerator ReportSilence()
    {
        yield return Wait.RealSeconds(SlowAfterSeconds);
        Add("The game server hasn't answered yet.");
    }

    private void Hear(string text, double milliseconds)
    {
        StopRoutine(timeout);
        Add($"Server: {text}   ({milliseconds:0.0} ms)");
    }

    private void Report(NetState newState)
    {
        // Disconnecting on purpose adds no line. A state that isn't listed counts as a lost
        // connection.
        string? line = newState switch
        {
            NetState.State_Initialized => $"Connecting to {GameServer.Address}…",
            NetState.State_Connected => "Connected.",
            NetState.State_ConnectFailed => "The game server doesn't answer. Try again later.",
            NetState.State_ClientClose => null,
            _ => "The connection to the game server was lost.",
        };
        if (line != null)
            Add(line);
    }

    private void Add(string line)
    {
        lines.Enqueue(line);
        // Removing lines at the top would shift the text under someone who has scrolled up, so the
        // log may then outgrow its limit. If it has reached 230 lines, the next one added at the
        // end removes 31.
        while (lines.Count > MaxLines && end!.IsAtEnd)
            lines.Dequeue();
        talk!.Text = string.Join('\n', lines);
    }
}
