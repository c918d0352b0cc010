namespace Tovin.NuvoAudio.Runtime;

public class EmptyDominator : EmptyAudioPlayer, IPlayerEffect
{
    IPlayerEffect IPlayerEffect.QuietOthers(float othersVol, Fading fading) => this;

    IPlayerEffect IPlayerEffect.LowPassOthers(float freq, Fading fading) => this;

    IPlayerEffect IPlayerEffect.HighPassOthers(float freq, Fading fading) => this;
}
