using Tovin.NuvoAudio;
using Tovin.NuvoAudio.Runtime;

namespace Outpost;

/// <summary>The game's side of the audio manager: it starts the manager and reports each play, so that idle banks are unloaded.</summary>
public static class GameSounds
{
    private static Task started = Task.CompletedTask;
    private static int lastSequence;

    public static void Start() => started = SoundManagerLoader.Init();

    /// <summary>Releases all banks, before an update replaces the packages.</summary>
    public static void Stop()
    {
        if (SoundManagerLoader.IsInitialized)
            NuvoAudio.Stop(NuvoAudioType.All, 0);
        SoundManagerLoader.Instance?.Dispose();
    }

    /// <summary>Plays a sound for an owner. The handle is inactive when the play was refused, or the owner was destroyed while the bank loaded.</summary>
    public static async Task<IAudioPlayer> Play(SoundID id, Component owner, Transform? followTarget = null)
    {
        await started;
        if (!SoundManagerLoader.IsInitialized)
            return Empty.AudioPlayer;

        SoundManagerLoader loader = SoundManagerLoader.Instance!;
        int sequence = ++lastSequence;
        loader.AddSoundTrace(id, sequence);
        IAudioPlayer play = await NuvoAudio.Play(id, followTarget);
        if (owner == null)
            play.Stop();
        if (play.IsActive)
            return play.OnEnd(_ => loader.RemoveSoundTrace(id, sequence));
        loader.RemoveSoundTrace(id, sequence);
        return Empty.AudioPlayer;
    }
}
