using Engine.Application;
using Engine.Scene;

namespace Engine.Video;

/// <summary>Steps the active video players once per frame, in unscaled time.</summary>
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
