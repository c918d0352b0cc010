namespace Tovin.NuvoAudio;

public interface IEffectDecoratable
{
    internal IPlayerEffect AsDominator();
}
