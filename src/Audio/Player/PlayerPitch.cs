using System.Collections;

namespace Tovin.NuvoAudio.Runtime;

internal sealed class PlayerPitch(AudioPlayer player)
{
    private Routine? glide;

    /// <summary>The pitch asked for through <c>SetPitch</c>. Unless it is 1, it replaces the pitch of the type and of the sound.</summary>
    public float StaticPitch { get; private set; } = AudioConstant.DefaultPitch;

    public void SetInitial(IAudioEntity entity, IAudioPlaybackPref typePref)
    {
        if (glide is { IsRunning: true })
            return;
        float basePitch = IsDefault(StaticPitch) ? typePref.Pitch : StaticPitch;
        player.AudioSource.Pitch = IsDefault(basePitch) ? entity.GetPitch() : entity.GetRandomValue(basePitch, RandomFlag.Pitch);
    }

    public void Set(float pitch, float fadeTime)
    {
        StaticPitch = pitch;
        if (SoundManager.PitchSetting != PitchShiftingSetting.AudioSource || player.AudioSource == null)
            return;
        float target = Math.Clamp(pitch, AudioConstant.MinAudioSourcePitch, AudioConstant.MaxAudioSourcePitch);
        player.SafeStopCoroutine(glide);
        if (fadeTime > 0)
            player.StartCoroutineAndReassign(Glide(target, fadeTime), ref glide);
        else
            player.AudioSource.Pitch = target;
    }

    public void Reset()
    {
        player.SafeStopCoroutine(glide);
        glide = null;
        StaticPitch = AudioConstant.DefaultPitch;
    }

    private static bool IsDefault(float pitch) => Numbers.Near(pitch, AudioConstant.DefaultPitch);

    private IEnumerator Glide(float target, float fadeTime)
    {
        float from = player.AudioSource.Pitch;
        for (float elapsed = 0; elapsed < fadeTime;)
        {
            elapsed += Utility.GetDeltaTime();
            player.AudioSource.Pitch = Ease.Linear.Interpolate(from, target, elapsed / fadeTime);
            yield return null;
        }
    }
}
