namespace Tovin.Extension;

public class AudioLowPassFilterProxy(LowPassFilter source) : AudioFilterProxy<LowPassFilter>(source), IAudioLowPassFilterProxy
{
    public float cutoffFrequency { get => Source.Cutoff; set => Write(value, static (filter, v) => filter.Cutoff = v); }
    public Curve? customCutoffCurve { get => Source.CutoffCurve; set => Write(value, static (filter, v) => filter.CutoffCurve = v); }
    public float lowpassResonanceQ { get => Source.Resonance; set => Write(value, static (filter, v) => filter.Resonance = v); }
}
