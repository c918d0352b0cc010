namespace GAS.Runtime;

/// <summary>What a target area's offset is relative to.</summary>
public enum EffectCenterType
{
    /// <summary>Relative to the ability's owner.</summary>
    SelfOffset = 0,
    WorldSpace = 1,

    /// <summary>Relative to the ability's main target.</summary>
    TargetOffset = 2,
}
