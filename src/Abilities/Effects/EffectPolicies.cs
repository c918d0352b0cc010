namespace GAS.Runtime;

public enum EffectsDurationPolicy
{
    /// <summary>The effect executes once and is not stored on the target.</summary>
    Instant = 1,
    Infinite = 2,
    Duration = 3,
}

public enum DamageType
{
    None = 0,
    Normal = 1,
    Skill = 2,
}

/// <summary>Whether a damage parameter holds a number or the id of a row in the game's tables.</summary>
public enum DataSourceType
{
    Value = 0,
    TableId = 1,
}

[Flags]
public enum ModifierOperationType : byte
{
    None = 0,
    Add = 1,
    Multiply = 2,
    Override = 4,
    Minus = 8,
}

/// <summary>What an effect's attribute trigger compares: an attribute's value, or its ratio to another attribute.</summary>
public enum AttributeTriggerCompareType
{
    None = 0,
    Value = 1,
    Percent = 2,
}

public enum GETAttributeTriggerthan
{
    GreaterThan = 0,
    GreaterEqualThan = 1,
    LessThan = 2,
    LessEqualThan = 3,
}

/// <summary>When an effect activates an ability that it grants.</summary>
public enum GrantedAbilityActivationPolicy
{
    None = 0,
    WhenAdded = 1,
    SyncWithEffect = 2,
}

/// <summary>When an effect ends an ability that it granted.</summary>
public enum GrantedAbilityDeactivationPolicy
{
    None = 0,
    SyncWithEffect = 1,
}

/// <summary>When an ability that an effect granted is removed from the owner.</summary>
public enum GrantedAbilityRemovePolicy
{
    None = 0,
    SyncWithEffect = 1,
    WhenEnd = 2,
    WhenCancel = 3,
    WhenCancelOrEnd = 4,
}
