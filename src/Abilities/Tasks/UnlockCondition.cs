namespace GAS.Runtime;

public enum UnlockConditionType
{
    SkillLevelGreaterOrEqual = 0,
    SkillStarGreaterOrEqual = 1,
}

/// <summary>A skill level or star requirement for part of an ability. Game code evaluates it.</summary>
[Stored]
public struct UnlockCondition
{
    public UnlockConditionType ConditionType;
    public int SkillId;
    public int SkillLevel;
    public int SkillStar;
    public List<GameplayTag>? ActivationRequiredTags;
    public List<GameplayTag>? ActivationBlockedTags;

    /// <summary>True if the skill id and the required level or star count are set.</summary>
    public readonly bool IsValid() => SkillId > 0 && ConditionType switch
    {
        UnlockConditionType.SkillLevelGreaterOrEqual => SkillLevel > 0,
        UnlockConditionType.SkillStarGreaterOrEqual => SkillStar > 0,
        _ => false,
    };

    public readonly string GetDescription()
    {
        string text = ConditionType switch
        {
            UnlockConditionType.SkillLevelGreaterOrEqual => $"技能{SkillId}等级>={SkillLevel}",
            UnlockConditionType.SkillStarGreaterOrEqual => $"技能{SkillId}星级>={SkillStar}",
            _ => "未知条件",
        };
        return text + Describe(" && 具备Tags: ", ActivationRequiredTags) + Describe(" && 不具备Tags: ", ActivationBlockedTags);
    }

    private static string Describe(string title, List<GameplayTag>? tags) =>
        tags is { Count: > 0 } ? title + string.Join(", ", tags.Select(tag => tag.Name).Where(name => name.Length > 0)) : "";
}
