using Engine.Text;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Plugins.ORVKCommonDataSDK;
using Tidewell;

namespace Outpost;

/// <summary>One side of the talk, with the card that shows it.</summary>
internal sealed class Speaker
{
    private const string Module = "chat";
    private const int MostLines = 100;

    private readonly IChatSession session;
    private readonly string userId;
    private readonly Queue<PvMessage> messages = [];
    private readonly Label name, state, talk;

    public Speaker(Component parent, Color color, IChatSession session, string userId)
    {
        (this.session, this.userId) = (session, userId);
        Stack card = parent.Card().Growing();
        name = card.Text("", Look.HeadSize, color);
        name.Style = TextStyle.Bold;
        state = card.Text("On the way to the gateway…", Look.SmallSize, Look.QuietText);
        talk = card.Scroll(growsUp: true).Text("", anchor: TextAnchor.UpperLeft);
        card.Field("Say something", text =>
            session.Send(new PvData { Module = Module, Type = 1, Data = Any.Pack(new PvMessage { Content = text }) }.ToByteArray()));
    }

    public void Connect() => session.Connect(userId, Take, Tell);

    public void Leave() => session.Leave();

    /// <summary>Names arrive when the user service has answered.</summary>
    public void ShowNames()
    {
        name.Text = NameOf(userId);
        // What players write is no markup.
        talk.Text = string.Join('\n', messages.Select(message => $"{Look.In(Look.Gold, NameOf(message.SenderUserId))}  {message.Content.Replace('<', '‹')}"));
    }

    private static string NameOf(string id) => CommonUserManager.Instance.GetUserNameById(id) is { Length: > 0 } known ? known : "Player " + id;

    /// <summary>The last news come when the card is gone.</summary>
    private void Tell(string news)
    {
        if (state != null)
            state.Text = news;
    }

    private void Take(byte[] bytes)
    {
        PvData frame = PvData.Parser.ParseFrom(bytes);
        if (frame.Module != Module || !frame.Data.TryUnpack(out PvMessage message))
            return;
        messages.Enqueue(message);
        if (messages.Count > MostLines)
            messages.Dequeue();
        ShowNames();
    }
}
