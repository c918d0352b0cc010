namespace Tovin.Extension;

public class AudioChorusFilterProxy(ChorusFilter source) : AudioFilterProxy<ChorusFilter>(source), IAudioChorusFilterProxy
{
    public float dryMix { get => Source.DryMix; set => Write(value, static (filter, v) => filter.DryMix = v); }
    public float wetMix1 { get => Source.WetMix1; set => Write(value, static (filter, v) => filter.WetMix1 = v); }
    public float wetMix2 { get => Source.WetMix2; set => Write(value, static (filter, v) => filter.WetMix2 = v); }
    public float wetMix3 { get => Source.WetMix3; set => Write(value, static (filter, v) => filter.WetMix3 = v); }
    public float delay { get => Source.Delay; set => Write(value, static (filter, v) => filter.Delay = v); }
    public float rate { get => Source.Rate; set => Write(value, static (filter, v) => filter.Rate = v); }
    public float depth { get => Source.Depth; set => Write(value, static (filter, v) => filter.Depth = v); }
}
