namespace Tovin.Extension;

public class AudioReverbFilterProxy(ReverbFilter source) : AudioFilterProxy<ReverbFilter>(source), IAudioReverbFilterProxy
{
    public ReverbPreset reverbPreset { get => Source.Preset; set => Write(value, static (filter, v) => filter.Preset = v); }
    public float dryLevel { get => Source.DryLevel; set => Write(value, static (filter, v) => filter.DryLevel = v); }
    public float room { get => Source.Room; set => Write(value, static (filter, v) => filter.Room = v); }
    public float roomHF { get => Source.RoomHF; set => Write(value, static (filter, v) => filter.RoomHF = v); }
    public float decayTime { get => Source.DecayTime; set => Write(value, static (filter, v) => filter.DecayTime = v); }
    public float decayHFRatio { get => Source.DecayHFRatio; set => Write(value, static (filter, v) => filter.DecayHFRatio = v); }
    public float reflectionsLevel { get => Source.ReflectionsLevel; set => Write(value, static (filter, v) => filter.ReflectionsLevel = v); }
    public float reflectionsDelay { get => Source.ReflectionsDelay; set => Write(value, static (filter, v) => filter.ReflectionsDelay = v); }
    public float reverbLevel { get => Source.ReverbLevel; set => Write(value, static (filter, v) => filter.ReverbLevel = v); }
    public float reverbDelay { get => Source.ReverbDelay; set => Write(value, static (filter, v) => filter.ReverbDelay = v); }
    public float diffusion { get => Source.Diffusion; set => Write(value, static (filter, v) => filter.Diffusion = v); }
    public float density { get => Source.Density; set => Write(value, static (filter, v) => filter.Density = v); }
    public float hfReference { get => Source.HFReference; set => Write(value, static (filter, v) => filter.HFReference = v); }
    public float roomLF { get => Source.RoomLF; set => Write(value, static (filter, v) => filter.RoomLF = v); }
    public float lfReference { get => Source.LFReference; set => Write(value, static (filter, v) => filter.LFReference = v); }
}
