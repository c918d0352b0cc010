namespace QUON.Common;

/// <summary>What an effect belongs to, which decides whether it may be left out when there are many.</summary>
public enum EParticleType
{
    Unknown = 0,
    Entity = 1,
    Entity_LAST = 2,
    UI = 3,
    Static = 4,
    Scene = 5,
    Other = 6,
    PreLoad = 7,
}
