namespace Tovin.NuvoAudio.Runtime;

/// <summary>Overrides of a clip's fade. A negative time means not set.</summary>
public struct FadeData(Ease ease, Ease nextEase)
{
    public const float UseClipSetting = -1;
    public const float Immediate = 0;

    /// <summary>The standing override.</summary>
    public float Base = UseClipSetting;

    /// <summary>A one-shot override, consumed when it is read.</summary>
    public float Next = UseClipSetting;

    private Ease baseEase = ease;
    private Ease nextEase = nextEase;

    public void SetEase(Ease ease)
    {
        baseEase = ease;
        nextEase = ease;
    }

    public bool TryGetOrConsumeOverride(out float fade, out Ease ease)
    {
        if (Next >= 0)
        {
            fade = Next;
            ease = nextEase;
            Next = UseClipSetting;
            return true;
        }

        fade = Base;
        ease = baseEase;
        return Base >= 0;
    }
}
