using Engine.Application;
using Engine.Scene;

namespace Engine.Video;

/// <summary>The video players that are active.</summary>
internal sealed class VideoPlayers(Clocks clocks)
{
    private readonly CreationList<VideoPlayer> players = new();

    public void Add(VideoPlayer player) => players.Add(player);

    public void Remove(VideoPlayer player) => players.Remove(player);

    public void Run() => players.Visit(clocks.UnscaledDelta, static (player, seconds) =>
    {
        if (!player.IsPendingDestroy)
            player.Step(seconds);
    });
}
