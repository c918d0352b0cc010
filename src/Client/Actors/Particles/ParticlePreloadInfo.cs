namespace QUON.Common;

/// <summary>How long a preloaded effect stays.</summary>
public enum ParticlePrealoadType
{
    Always = 0,
    External = 1,
    Default = 2,
}

/// <summary>A hidden instance that keeps its effect loaded.</summary>
public class ParticlePreloadInfo(ParticlePrealoadType type, ParticleInstance instance)
{
    public ParticlePrealoadType type { get; set; } = type;

    public ParticleInstance instance { get; } = instance;
}
