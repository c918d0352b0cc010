using Engine.Application;
using Engine.Scene;

namespace Engine.Video;

/// <summary>The video players that are active.</summary>
internal sealed class VideoPlayers(Clocks clocks)
{
    private readonly CreationList<VideoPlayer> players = new();

    public void Add(VideoPlayer player) => players.Add(player);

    public void Remove(VideoPlayer player) => players.Remove(player);

    public void Run()
    {
        for (int i = 0; i < players.Count; i++)
        {
            if (players[i] is not { IsDoomed: false } player)
                continue;
            try
            {
                player.Step(clocks.UnscaledDelta);
            }
            catch (Exception e)
            {
                Log.Exception(e, player);
            }
        }

        players.CloseHoles();
    }
}
