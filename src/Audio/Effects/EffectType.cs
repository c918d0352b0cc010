/*
 * Each effect type is one bit, so several combine in one value, which SetEffectMode says how to
 * edit.
 */
namespace Tovin.NuvoAudio;

[Flags]
public enum EffectType
{
    None = 0,
    Volume = 1,
    LowPass = 2,
    HighPass = 4,
    Custom = 8,
    All = Volume | LowPass | HighPass | Custom,
}

public enum FilterSlope
{
    TwoPole,
    FourPole,
}

public enum SetEffectMode
{
    Add,
    Remove,
    Override,
}
