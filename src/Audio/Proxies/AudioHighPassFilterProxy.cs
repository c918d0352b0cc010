namespace Tovin.Extension;

public class AudioHighPassFilterProxy(HighPassFilter source) : AudioFilterProxy<HighPassFilter>(source), IAudioHighPassFilterProxy
{
    public float cutoffFrequency { get => Source.Cutoff; set => Write(value, static (filter, v) => filter.Cutoff = v); }
    public float highpassResonanceQ { get => Source.Resonance; set => Write(value, static (filter, v) => filter.Resonance = v); }
}
