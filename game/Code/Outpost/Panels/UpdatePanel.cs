using Engine.Text;
using Engine.Web;
using QUON.Common;

namespace Outpost;

/// <summary>Publishes another version on the local services, and lets the client find it in both ways that it has.</summary>
public sealed class UpdatePanel : Panel
{
    private Label? news;

    public override void Build(Stack body)
    {
        Stack sides = body.Sides().Growing();
        Stack present = sides.Card("This game").Growing();
        present.Text($"Resources   {GameVersion.GetResVersion()}");
        present.Text($"Configuration   {GameVersion.GetCfgVersion()}");
        present.Text($"Version service   {GameVersion.GetWebServerUrl()}");

        Stack next = sides.Card("The next one").Growing();
        next.Text("The local services have two versions of this game. Publish the other one: the game server tells the players, and the game updates itself.",
            anchor: TextAnchor.UpperLeft);
        next.Button("Publish the other version", Publish);
        next.Text("Players who return to the login ask for themselves. If something has changed, the client wants to start anew.", anchor: TextAnchor.UpperLeft);
        next.Button("Ask as after a return to the login", () => GameHotFixLua.OnReturnLoginStatus(0), Look.Blue);
        news = next.Text("", Look.SmallSize, Look.Red);
    }

    private async void Publish()
    {
        using WebRequest request = WebRequest.Post(GameVersion.GetWebServerUrl() + "/next", []).Send();
        await request.Task;
        if (request.Error.Length > 0 && news != null)
            news.Text = request.Error;
    }
}
