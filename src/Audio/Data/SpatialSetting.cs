namespace Tovin.NuvoAudio.Data;

/// <summary>How a sound changes with its place. Curves run over distance divided by <see cref="MaxDistance"/>.</summary>
public class SpatialSetting : DataObject
{
    public float StereoPan = AudioConstant.DefaultPanStereo;
    public float DopplerLevel = AudioConstant.DefaultDoppler;
    public float MinDistance = AudioConstant.AttenuationMinDistance;
    public float MaxDistance = AudioConstant.AttenuationMaxDistance;
    public bool HasLowPassFilter;
    public Curve? LowpassLevelCustomCurve;
    public Curve? SpatialBlend;
    public Curve? ReverbZoneMix;
    public Curve? Spread;
    public Curve? CustomRolloff;
    public Rolloff RolloffMode = AudioConstant.DefaultRolloffMode;
}

/// <summary>Names the fields of <see cref="SpatialSetting"/>.</summary>
public enum SpatialPropertyType
{
    StereoPan,
    DopplerLevel,
    MinDistance,
    MaxDistance,
    SpatialBlend,
    ReverbZoneMix,
    Spread,
    CustomRolloff,
    RolloffMode,
}
