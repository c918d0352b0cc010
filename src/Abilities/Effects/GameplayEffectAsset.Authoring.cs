using GAS.General;

namespace GAS.Runtime;

/// <summary>Support for authoring tools: field groups, validation with its messages, and toggles for the damage parameters.</summary>
public partial class GameplayEffectAsset
{
    public const string GRP_BASE = "Base";
    public const string GRP_BASE_H = "Base/H";
    public const string GRP_BASE_H_LEFT = "Base/H/Left";
    public const string GRP_BASE_H_RIGHT = "Base/H/Right";
    public const string GRP_DATA = "Data";
    public const string GRP_DATA_H = "Data/H";
    public const string GRP_DATA_TAG = "Data/H/Tags";
    public const string GRP_DATA_CUE = "Data/H/Cues";
    public const string GRP_DATA_V = "Data/H/V";
    public const string GRP_DATA_V_Graphweave = "Data/H/V/Graphweave";
    public const string GRP_DATA_V_Counter = "Data/H/V/Counter";
    public const string GRP_DATA_H2 = "Data/H2";
    public const string GRP_DATA_STACK = "Data/H2/Stack";
    public const string GRP_DATA_GRANTED_ABILITIES = "Data/H2/GrantedAbilities";
    public const string GRP_MOD = "Modifier";
    public const string GRP_MOD_DISABLE = "@Modifiers == null || Modifiers.Length == 0";
    public const string GRP_MOD_H = "Modifier/H";
    public const string GRP_MOD_H_V1 = "Modifier/H/V1";
    public const string GRP_DATA_Modtype = "Modifier/H/V1/Modtype";
    public const string GRP_DATA_MOD = "Modifier/H/V1/Modifier";
    public const string GRP_MOD_H_V2 = "Modifier/H/V2";
    public const string GRP_DATA_H_ModParam = "Modifier/H/V2/Effect";
    public const string GRP_DATA_H_Armor = "Modifier/H/V2/Armor";
    public const string GRP_DATA_H_ModFix = "Modifier/H/ModFix";
    public const int WIDTH_LABEL = 70;

    public const string ERROR_NONE_CUE = GASTextDefine.ERROR_NONE_CUE;
    public const string ERROR_DURATION = GASTextDefine.ERROR_DURATION;
    public const string ERROR_PERIOD_GE_NONE = GASTextDefine.ERROR_PERIOD_GE_NONE;
    public const string ERROR_GRANTED_ABILITY_INVALID = GASTextDefine.ERROR_GRANTED_ABILITY_INVALID;

    public bool IsInstantPolicy() => DurationPolicy == EffectsDurationPolicy.Instant;

    public bool IsDurationalPolicy() => DurationPolicy is EffectsDurationPolicy.Infinite or EffectsDurationPolicy.Duration;

    public bool IsPeriodic() => IsDurationalPolicy() && Period > 0;

    public bool IsTriggerOpen() => TriggerCompareType != AttributeTriggerCompareType.None;

    public bool IsTriggerPercent() => TriggerCompareType == AttributeTriggerCompareType.Percent;

    public bool IsCueExecuteNone() => ContainsNull(CueOnExecute);

    public bool IsCueDurationalNone() =>
        ContainsNull(CueDurational) || ContainsNull(CueOnAdd) || ContainsNull(CueOnRemove) || ContainsNull(CueOnActivate) || ContainsNull(CueOnDeactivate);

    public bool IsPeriodGameplayEffectNone() => IsPeriodic() && PeriodExecution == null;

    public bool IsDurationInvalid() => DurationPolicy == EffectsDurationPolicy.Duration && Duration <= 0;

    public bool IsPeriodInvalid() => IsDurationalPolicy() && Period < 0;

    public bool IsGrantedAbilitiesInvalid() => IsDurationalPolicy() && GetGrantedAbilities().Any(config => config.AbilityAsset == null);

    public bool HasNoneDamageModifier() => !GetModifiers().Any(modifier => modifier.AttributeShortName == "HP");

    /// <summary>True if an instant effect modifies an attribute that isn't in Stacking mode, which would throw when applied.</summary>
    public bool IsModifiersHasInvalid() => IsInstantPolicy() && GetModifiers().Any(modifier =>
        ReflectionHelper.GetAttribute(modifier.AttributeName ?? "") is { } attribute && attribute.CalculateMode != CalculateMode.Stacking);

    public List<string> GetAttributeChoices() => [];

    // Toggles between a literal value and a table row id (an integer). Each method is named after the state that it switches from.
    public void DamageRateSourceTypeValue() => DamageRateSourceType = DataSourceType.TableId;

    public void DamageRateSourceTypeTableId() => DamageRateSourceType = DataSourceType.Value;

    public void FixedDamageSourceTypeValue() => FixedDamageSourceType = DataSourceType.TableId;

    public void FixedDamageSourceTypeTableId() => FixedDamageSourceType = DataSourceType.Value;

    public void ArmorDamageSourceTypeValue() => (ArmorDamageSourceType, ArmorDamage) = (DataSourceType.TableId, Math.Truncate(ArmorDamage));

    public void ArmorDamageSourceTypeTableId() => ArmorDamageSourceType = DataSourceType.Value;

    public void CritRateSourceTypeValue() => (CritRateSourceType, CritRateFixNum) = (DataSourceType.TableId, Math.Truncate(CritRateFixNum));

    public void CritRateSourceTypeTableId() => CritRateSourceType = DataSourceType.Value;

    public void CritDamageSourceTypeValue() => (CritDamageSourceType, CritDamageFixNum) = (DataSourceType.TableId, Math.Truncate(CritDamageFixNum));

    public void CritDamageSourceTypeTableId() => CritDamageSourceType = DataSourceType.Value;

    public void DefPercentSourceTypeValue() => (DefPercentSourceType, DefPercentFixNum) = (DataSourceType.TableId, Math.Truncate(DefPercentFixNum));

    public void DefPercentSourceTypeTableId() => DefPercentSourceType = DataSourceType.Value;

    private static bool ContainsNull(GameplayCue[]? cues) => cues != null && Array.Exists(cues, cue => cue == null);
}
