namespace GAS.Runtime;

/// <summary>The category of an ability.</summary>
public enum AbilitySkillType
{
    NON_Skill = 1,
    Attack = 2,
    Skill = 4,
    Ultimate = 8,
    Other = 16,
}

/// <summary>A set of <see cref="AbilitySkillType"/> values.</summary>
[Flags]
public enum AbilitySkillType_Multi
{
    None = 0,
    NON_Skill = 1,
    Attack = 2,
    Skill = 4,
    Ultimate = 8,
    Other = 16,
}
