namespace GAS;

/// <summary>Constants shared with the authoring tools.</summary>
public static class GasDefine
{
    public const string GAS_VERSION = "1.1.8";
    public const string GAS_ATTRIBUTESET_CLASS_TYPE_PREFIX = "GAS.Runtime.AttributeSet.AS_";

    // Folders of the generated libraries.
    public const string GAS_ASC_LIBRARY_FOLDER = "AbilitySystemComponentLib";
    public const string GAS_EFFECT_LIBRARY_FOLDER = "GameplayEffectLib";
    public const string GAS_ABILITY_LIBRARY_FOLDER = "GameplayAbilityLib";
    public const string GAS_CUE_LIBRARY_FOLDER = "GameplayCueLib";
    public const string GAS_MMC_LIBRARY_FOLDER = "ModMagnitudeCalculationLib";
    public const string GAS_ABILITY_TASK_LIBRARY_FOLDER = "AbilityTaskLib";
}
