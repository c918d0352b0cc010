/*
 * Shows the versions of the running game and asks the version service to publish the other one.
 * Both buttons lead to Publish, which posts the request, waits for the answer and reports each
 * step through Show. They differ in who starts the update: with notify the game server tells the
 * client, without it the client checks for itself afterwards.
 */
using Engine.Application;
using Engine.Text;
using Engine.Web;
using QUON.Common;

namespace Outpost;

/// <summary>Publishes the game's other version on the local services. The client learns of it from the game server or at the next login.</summary>
public sealed class UpdatePanel : Panel
{
    private const int TimeoutSeconds = 5;

    private Label? news;

    public override void Build(Stack body)
    {
        Stack sides = body.Sides().Growing();
        Stack present = sides.Card("This game").Growing();
        present.Text($"Resources   {GameVersion.GetResVersion()}");
        present.Text($"Configuration   {GameVersion.GetCfgVersion()}");
        present.Text($"Version service   {GameVersion.GetWebServerUrl()}");

        Stack next = sides.Card("The next one").Growing();
        next.Text("The services on this machine have two versions of the game. When the other one is published, "
            + "the game server tells its players, and the game updates itself.",
            anchor: TextAnchor.UpperLeft);
        next.Button("Publish it and go on playing", () => Publish(notify: true));
        next.Text("Without that message, the game only asks when the player comes back to the login. Then the client starts anew.", anchor: TextAnchor.UpperLeft);
        next.Button("Publish it and return to the login", () => Publish(notify: false), Look.Blue);
        news = next.Text("", Look.SmallSize, Look.Red);
    }

    /// <summary>
    /// Nothing awaits this method, so it has to report each outcome itself.
    /// </summary>
    private async void Publish(bool notify)
    {
        // Only the notifying variant needs the game server; the other one talks to the version
        // service alone and works without a connection.
        if (notify && !GameServer.IsConnected)
        {
            Show("Nothing was published: the game server can only tell you while you are connected to it.", Look.Red);
            return;
        }

        Show("Publishing…", Look.QuietText);
        using WebRequest request = WebRequest.Post($"{GameVersion.GetWebServerUrl()}/next?notify={notify}", []);
        request.TimeoutSeconds = TimeoutSeconds;
        await request.Send().Task;
        // An empty Error means success. On failure the method returns before the check for
        // updates, so the player stays on this panel.
        if (request.Error.Length > 0)
        {
            Log.Warning("Publishing failed: " + request.Error);
            Show("The version service doesn't answer. Try again later.", Look.Red);
            return;
        }

        Show("Published.", Look.QuietText);
        // No message will come from the game server in this case, so the client starts the check
        // itself.
        if (!notify)
            GameUpdate.ReCheck();
    }

    /// <summary>
    /// Sets text and colour together, so that the red of an earlier failure does not carry over to
    /// the next message.
    /// </summary>
    private void Show(string text, Color color)
    {
        // The panel may have been closed during the request.
        if (news != null)
            (news.Text, news.Color) = (text, color);
    }
}
