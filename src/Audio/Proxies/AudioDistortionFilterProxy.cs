namespace Tovin.Extension;

public class AudioDistortionFilterProxy(DistortionFilter source) : AudioFilterProxy<DistortionFilter>(source), IAudioDistortionFilterProxy
{
    public float distortionLevel { get => Source.Level; set => Write(value, static (filter, v) => filter.Level = v); }
}
