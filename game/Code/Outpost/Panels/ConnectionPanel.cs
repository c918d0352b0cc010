using Engine.Text;

namespace Outpost;

/// <summary>Sends what the player writes to the game server, which sends it back.</summary>
public sealed class ConnectionPanel : Panel
{
    private const int MostLines = 200;

    private readonly List<string> lines = [];
    private Label? state, talk;

    public override void Build(Stack body)
    {
        Stack card = body.Card().Growing();
        Stack head = card.Row().Sized(0, Look.ButtonHeight);
        state = head.Text("").Growing();
        head.Button("Disconnect or connect", Change, Look.Blue).Sized(380, Look.ButtonHeight);
        talk = card.Scroll().Text("", anchor: TextAnchor.UpperLeft);
        talk.Markup = false;
        card.Field("Say something to the server", text =>
        {
            Add("You: " + text);
            GameServer.Say(text);
        });
        GameServer.Answered += Hear;
    }

    protected override void OnFrame() => state!.Text = GameServer.IsConnected ? $"Connected to {GameServer.Address}" : "Not connected";

    protected override void OnDestroyed() => GameServer.Answered -= Hear;

    private static void Change()
    {
        if (GameServer.IsConnected)
            GameServer.Disconnect();
        else
            GameServer.Connect();
    }

    private void Hear(string text, double milliseconds) => Add($"Server: {text}   ({milliseconds:0.0} ms)");

    private void Add(string line)
    {
        lines.Insert(0, line);
        if (lines.Count > MostLines)
            lines.RemoveAt(MostLines);
        talk!.Text = string.Join('\n', lines);
    }
}
