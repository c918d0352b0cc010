namespace Tovin.NuvoAudio;

/// <summary>Accepts or refuses a play before it gets a player.</summary>
public interface IPlayableValidator
{
    /// <param name="position">The world position, or <see cref="Utility.GloballyPlayedPosition"/>.</param>
    bool IsPlayable(SoundID id, Vector3 position);

    /// <summary>Invoked for an accepted play with the pooled player itself, whose id is not set yet. Subscribe to it, but don't keep it.</summary>
    void OnGetPlayer(IAudioPlayer player);
}
