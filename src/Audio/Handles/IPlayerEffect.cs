namespace Tovin.NuvoAudio;

/// <summary>A play in its role as dominator, which can duck or filter all other sounds for as long as it lasts.</summary>
public interface IPlayerEffect : IVolumeSettable, IMusicDecoratable, IAudioStoppable
{
    internal IPlayerEffect QuietOthers(float othersVol, float fadeTime) => QuietOthers(othersVol, new Fading(fadeTime, EffectType.Volume));

    internal IPlayerEffect QuietOthers(float othersVol, Fading fading);

    internal IPlayerEffect LowPassOthers(float freq, float fadeTime) => LowPassOthers(freq, new Fading(fadeTime, EffectType.LowPass));

    internal IPlayerEffect LowPassOthers(float freq, Fading fading);

    internal IPlayerEffect HighPassOthers(float freq, float fadeTime) => HighPassOthers(freq, new Fading(fadeTime, EffectType.HighPass));

    internal IPlayerEffect HighPassOthers(float freq, Fading fading);
}
