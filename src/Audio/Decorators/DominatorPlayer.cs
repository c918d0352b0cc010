namespace Tovin.NuvoAudio.Runtime;

/// <summary>Ducks or filters all other tracks while its play lasts.</summary>
public class DominatorPlayer(AudioPlayer instance) : AudioPlayerDecorator(instance)
{
    internal void ApplyToOthers(EffectType type, float value, Fading fading)
    {
        bool isValid = type == EffectType.Volume ? IsValidVolume(value) : AudioExtension.IsValidFrequency(value);
        if (!isValid || InstanceOrNull is not { } player)
            return;
        SoundManager.Instance.SetEffect(new Effect(type, value, fading, isDominator: true)).While(() => IsActive);
        player.SetTrackEffect(EffectType.None, SetEffectMode.Override);
    }

    private static bool IsValidVolume(float othersVol)
    {
        if (othersVol is > 0 and <= AudioConstant.FullVolume)
            return true;
        Log.Warning(Utility.LogTitle + "othersVol should be less than 1 and greater than 0.");
        return false;
    }
}
