using GAS.General;

namespace GAS.Runtime;

/// <summary>What an entity begins with, as authors write it. The game reads it and hands it to <see cref="AbilitySystemComponent.Init"/>.</summary>
public class AbilitySystemComponentPreset : DataObject
{
    public const int WIDTH_LABEL = 70;
    public const string ERROR_ABILITY = GASTextDefine.ERROR_ABILITY;

    public string Description = "";
    public string[] AttributeSets = [];
    public GameplayTag[] BaseTags = [];
    public AbilityAsset[] BaseAbilities = [];

    /// <summary>For tools: whether a place in the list is empty.</summary>
    public bool IsAbilityNone() => BaseAbilities != null && Array.Exists(BaseAbilities, ability => ability == null);
}
