namespace Outpost;

/// <summary>The main screen's tiles, in order. A new panel needs only a line here.</summary>
internal static class PanelList
{
    public static readonly PanelEntry[] All =
    [
        new("World", "An island with its woods, shadows and fog", "flag", Look.Green, typeof(WorldPanel)),
        new("Widgets", "Pictures, texts, movement and effects of panels", "sliders", Look.Violet, typeof(WidgetPanel)),
        new("Abilities", "Two fighters, their skills, effects and tags", "swords", Look.Red, typeof(AbilityPanel)),
        new("Actors", "A hero made of parts, and a baked crowd", "person", Look.Green, typeof(ActorPanel)),
        new("Sounds", "Music, effects and ducking, from banks loaded on demand", "note", Look.Gold, typeof(SoundPanel)),
        new("Chat", "Two players talk over the gateway", "chat", Look.Blue, typeof(ChatPanel)),
        new("Resources", "What is loaded, and what comes on demand", "box", Look.Green, typeof(ResourcePanel)),
        new("Connection", "Messages to the game server and back", "tower", Look.Red, typeof(ConnectionPanel)),
        new("Update", "A newer version, found and fetched while you play", "update", Look.Violet, typeof(UpdatePanel)),
        new("Mail test", "The test screen of the mail client: page, read, lock and send", "letter", Look.Green, typeof(LiveMailPanel)),
        new("Mail store test", "The test screen of the older mailbox in a local database", "layers", Look.Gold, typeof(OlderMailPanel)),
    ];
}

/// <summary>A tile of the main screen.</summary>
/// <param name="Icon">The icon's name in game/Content/icons.txt.</param>
/// <param name="Kind">The <see cref="Panel"/> type that the tile opens.</param>
internal sealed record PanelEntry(string Title, string Summary, string Icon, Color Color, Type Kind);
