namespace GAS.Runtime;

/// <summary>The unlock conditions of one timeline event; all of them must be met.</summary>
[Stored]
public struct UnlockConditionContainer
{
    public bool EnableUnlockConditions;
    public List<UnlockCondition>? Conditions;

    internal readonly bool HasConditions => EnableUnlockConditions && Conditions is { Count: > 0 };

    public static UnlockConditionContainer CreateDefault() => new() { Conditions = [] };

    /// <summary>True if the conditions are disabled or each of them is valid.</summary>
    public readonly bool IsValid() => !HasConditions || Conditions!.TrueForAll(condition => condition.IsValid());

    public readonly string GetAllConditionsDescription() =>
        HasConditions ? string.Join(" && ", Conditions!.Select(condition => condition.GetDescription())) : "无解锁条件";
}
