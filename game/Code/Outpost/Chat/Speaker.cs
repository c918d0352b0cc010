using Engine.Application;
using Engine.Text;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Plugins.ORVKCommonDataSDK;
using Tidewell;

namespace Outpost;

/// <summary>One chat participant and the card that shows their view of the conversation.</summary>
internal sealed class Speaker
{
    private const string Module = "chat";
    private const int MaxLines = 100;
    private const float TimeoutSeconds = 5;

    private readonly IChatSession session;
    private readonly string userId;
    private readonly List<Line> lines = [];
    private readonly Label name, state, talk;
    private readonly EndFollower end;
    private float deadline = Time.Real + TimeoutSeconds;

    public Speaker(Component parent, Color color, IChatSession session, string userId)
    {
        (this.session, this.userId) = (session, userId);
        Stack card = parent.Card().Growing();
        name = card.Text("", Look.HeadSize, color);
        name.Style = TextStyle.Bold;
        name.Markup = false;
        name.Text = "Player " + userId;
        state = card.Text("Connecting…", Look.SmallSize, Look.QuietText);
        talk = card.Scroll(growsUp: true).Text("", anchor: TextAnchor.UpperLeft);
        end = talk.SceneObject.GetAbove<EndFollower>()!;
        card.Field("Say something", Say);
    }

    private enum Delivery
    {
        Delivered,
        Sending,
        Failed,
    }

    public bool IsOnline { get; private set; }

    public int DeliveredLines => lines.Count(line => line.Delivery == Delivery.Delivered);

    public void Connect() => session.Connect(userId, OnReceived, OnStateChanged);

    public void Leave() => session.Leave();

    public void Say(string text)
    {
        end.GoToEnd();
        Add(new Line(userId, text, IsOnline ? Delivery.Sending : Delivery.Failed));
        if (!IsOnline)
            return;
        deadline = Math.Min(deadline, Time.Real + TimeoutSeconds);
        session.Send(new PvData { Module = Module, Type = 1, Data = Any.Pack(new PvMessage { Content = text }) }.ToByteArray());
    }

    /// <summary>A server that hangs keeps the connection open, so only the time tells. Call once per frame.</summary>
    public void CheckTimeout()
    {
        if (Time.Real > deadline)
            ShowState("The chat server doesn't answer. Still waiting…", Look.Red);
    }

    /// <summary>Names arrive when the user service has answered.</summary>
    public void ShowNames()
    {
        name.Text = NameOf(userId);
        talk.Text = string.Join('\n', lines.Select(Format));
    }

    private static string NameOf(string id) => CommonUserManager.Instance.GetUserNameById(id) is { Length: > 0 } known ? known : "Player " + id;

    private static string Format(Line line)
    {
        string note = line.Delivery switch
        {
            Delivery.Sending => Look.In(Look.QuietText, "  (sending…)"),
            Delivery.Failed => Look.In(Look.Red, "  (not delivered)"),
            _ => "",
        };
        return $"{Look.In(Look.Gold, Escape(NameOf(line.Sender)))}  {Escape(line.Text)}{note}";
    }

    // Player input must not be interpreted as markup, which has no escape character. A '<' that another tag follows opens none itself.
    private static string Escape(string text) => text.Replace("<", "<<b></b>");

    private void ShowState(string text, Color color)
    {
        state.Text = text;
        state.Color = color;
        deadline = float.MaxValue;
    }

    private void OnStateChanged(bool online, string text)
    {
        // The last change arrives after the card was destroyed.
        if (state == null)
            return;
        IsOnline = online;
        ShowState(text, online ? Look.QuietText : Look.Red);
        for (int i = 0; i < lines.Count; i++)
        {
            if (!online && lines[i].Delivery == Delivery.Sending)
                lines[i] = lines[i] with { Delivery = Delivery.Failed };
        }

        ShowNames();
    }

    private void OnReceived(byte[] bytes)
    {
        PvData frame = PvData.Parser.ParseFrom(bytes);
        if (frame.Module != Module || !frame.Data.TryUnpack(out PvMessage message))
            return;
        ShowState("Connected", Look.QuietText);
        // The gateway echoes a line to its sender, which confirms the delivery.
        lines.Remove(new Line(message.SenderUserId, message.Content, Delivery.Sending));
        Add(new Line(message.SenderUserId, message.Content, Delivery.Delivered));
    }

    private void Add(Line line)
    {
        lines.Add(line);
        if (lines.Count > MaxLines && end.IsAtEnd)
            lines.RemoveRange(0, lines.Count - MaxLines);
        ShowNames();
    }

    private sealed record Line(string Sender, string Text, Delivery Delivery);
}
