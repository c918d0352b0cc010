namespace Tovin.NuvoAudio.Runtime;

public class AudioPlayerObjectPool(AudioPlayer template, Transform parent, int maxInternalPoolSize) : ObjectPool<AudioPlayer>(template, maxInternalPoolSize)
{
    private readonly List<AudioPlayer> currentPlayers = [];

    /// <summary>The players in use, oldest first. The list is live: it changes when a play starts or ends.</summary>
    public IReadOnlyList<AudioPlayer> GetCurrentAudioPlayers() => currentPlayers;

    public override AudioPlayer Extract()
    {
        AudioPlayer player = base.Extract()!;
        player.SceneObject.Active = true;
        currentPlayers.Add(player);
        return player;
    }

    public override void Recycle(AudioPlayer player)
    {
        for (int i = currentPlayers.Count - 1; i >= 0; i--)
        {
            if (ReferenceEquals(currentPlayers[i], player))
                currentPlayers.RemoveAt(i);
        }

        player.SceneObject.Active = false;
        base.Recycle(player);
    }

    protected override AudioPlayer CreateObject() => EngineObject.Clone(BaseObject!, parent);

    protected override void DestroyObject(AudioPlayer instance) => EngineObject.Destroy(instance.SceneObject);
}
