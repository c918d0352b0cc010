namespace Tovin.NuvoAudio.Runtime;

public partial class SoundManager
{
    // Used as a stack: a callback invoked during one walk may begin another.
    private readonly List<IAudioPlayer> selection = [];

    public void Stop(NuvoAudioType targetType, float fadeTime = FadeData.UseClipSetting) =>
        ForEachPlay(targetType, static (player, type) => type.Contains(player.AudioType), fadeTime, StopPlay);

    public void Stop(SoundID id, float fadeTime = FadeData.UseClipSetting) => ForEachPlay(id, HasId, fadeTime, StopPlay);

    public void Pause(SoundID id, bool isPause) => Pause(id, FadeData.UseClipSetting, isPause);

    public void Pause(SoundID id, float fadeTime, bool isPause) => ForEachPlay(id, HasId, (fadeTime, isPause), PausePlay);

    public void Pause(NuvoAudioType targetType, bool isPause) => Pause(targetType, FadeData.UseClipSetting, isPause);

    public void Pause(NuvoAudioType targetType, float fadeTime, bool isPause) =>
        ForEachPlay(targetType, static (player, type) => type.Contains(player.ID.ToAudioType()), (fadeTime, isPause), PausePlay);

    public void SetVolume(SoundID id, float vol, float fadeTime) =>
        ForEachPlay(id, HasId, (vol, fadeTime), static (play, to) => play.SetVolume(to.vol, to.fadeTime));

    public void SetPitch(SoundID id, float pitch, float fadeTime) =>
        ForEachPlay(id, HasId, (pitch, fadeTime), static (play, to) => play.SetPitch(to.pitch, to.fadeTime));

    public bool HasAnyPlayingInstances(SoundID id)
    {
        IReadOnlyList<AudioPlayer> players = GetCurrentAudioPlayers();
        for (int i = 0; i < players.Count; i++)
        {
            if (players[i].IsActive && HasId(players[i], id) && players[i].IsPlaying)
                return true;
        }

        return false;
    }

    private static bool HasId(AudioPlayer player, SoundID id) => player.ID.Equals(id);

    private static void StopPlay(IAudioPlayer play, float fadeTime) => play.Stop(fadeTime);

    private static void PausePlay(IAudioPlayer play, (float FadeTime, bool IsPause) command)
    {
        if (command.IsPause)
            play.Pause(command.FadeTime);
        else
            play.UnPause(command.FadeTime);
    }

    /// <summary>
    /// Applies a command once to each matching play, newest first. It collects the handles first, because callbacks may end plays and reuse their players.
    /// A player that has handed over has no handle and is skipped.
    /// </summary>
    private void ForEachPlay<TKey, TArgument>(TKey key, Func<AudioPlayer, TKey, bool> matches, TArgument argument, Action<IAudioPlayer, TArgument> command)
    {
        IReadOnlyList<AudioPlayer> players = GetCurrentAudioPlayers();
        int first = selection.Count;
        for (int i = 0; i < players.Count; i++)
        {
            if (players[i].IsActive && matches(players[i], key) && players[i].GetInstanceWrapper() is { } handle)
                selection.Add(handle);
        }

        while (selection.Count > first)
        {
            IAudioPlayer handle = selection[^1];
            selection.RemoveAt(selection.Count - 1);
            if (handle.IsActive)
                command(handle, argument);
        }
    }
}
