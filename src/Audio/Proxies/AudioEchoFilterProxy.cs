namespace Tovin.Extension;

public class AudioEchoFilterProxy(EchoFilter source) : AudioFilterProxy<EchoFilter>(source), IAudioEchoFilterProxy
{
    public float delay { get => Source.Delay; set => Write(value, static (filter, v) => filter.Delay = v); }
    public float decayRatio { get => Source.DecayRatio; set => Write(value, static (filter, v) => filter.DecayRatio = v); }
    public float dryMix { get => Source.DryMix; set => Write(value, static (filter, v) => filter.DryMix = v); }
    public float wetMix { get => Source.WetMix; set => Write(value, static (filter, v) => filter.WetMix = v); }
}
