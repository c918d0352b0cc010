namespace GAS.Runtime;

/// <summary>What an area is placed by.</summary>
public enum EffectCenterType
{
    /// <summary>The owner.</summary>
    SelfOffset = 0,
    WorldSpace = 1,

    /// <summary>The main target.</summary>
    TargetOffset = 2,
}
