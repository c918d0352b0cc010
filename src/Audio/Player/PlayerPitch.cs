namespace Tovin.NuvoAudio.Runtime;

internal sealed class PlayerPitch : IAudioBus
{
    private readonly AudioPlayer player;
    private readonly Fader glide;

    public PlayerPitch(AudioPlayer player)
    {
        this.player = player;
        glide = new Fader(AudioConstant.DefaultPitch, this);
    }

    /// <summary>The pitch asked for through <c>SetPitch</c>. Unless it is 1, it replaces the pitch of the type and of the sound.</summary>
    public float StaticPitch { get; private set; } = AudioConstant.DefaultPitch;

    public void SetInitial(IAudioEntity entity, IAudioPlaybackPref typePref)
    {
        if (glide.IsFading)
            return;
        float basePitch = IsDefault(StaticPitch) ? typePref.Pitch : StaticPitch;
        player.AudioSource.Pitch = IsDefault(basePitch) ? entity.GetPitch() : entity.GetRandomValue(basePitch, RandomFlag.Pitch);
    }

    public void Set(float pitch, float fadeTime)
    {
        StaticPitch = pitch;
        if (SoundManager.PitchSetting != PitchShiftingSetting.AudioSource || player.AudioSource == null)
            return;
        glide.Complete(player.AudioSource.Pitch, updateBus: false);
        glide.FadeTo(Math.Clamp(pitch, AudioConstant.MinAudioSourcePitch, AudioConstant.MaxAudioSourcePitch), fadeTime, Ease.Linear);
    }

    public void Step() => glide.Step();

    /// <summary>Goes on with a glide of the player that has handed over to this one.</summary>
    public void Continue(PlayerPitch other)
    {
        if (other.glide.IsFading)
            glide.Continue(other.glide);
    }

    public void Reset()
    {
        glide.Complete(AudioConstant.DefaultPitch, updateBus: false);
        StaticPitch = AudioConstant.DefaultPitch;
    }

    void IAudioBus.UpdateVolume() => player.AudioSource.Pitch = glide.Current;

    private static bool IsDefault(float pitch) => Numbers.Near(pitch, AudioConstant.DefaultPitch);
}
