using GAS.General;

namespace GAS.Runtime;

/// <summary>
/// An entity's authored starting tags, attribute sets and abilities. Game code passes them to <see cref="AbilitySystemComponent.Init"/>.
/// </summary>
public class AbilitySystemComponentPreset : DataObject
{
    public const int WIDTH_LABEL = 70;
    public const string ERROR_ABILITY = GASTextDefine.ERROR_ABILITY;

    public string Description = "";
    public string[] AttributeSets = [];
    public GameplayTag[] BaseTags = [];
    public AbilityAsset[] BaseAbilities = [];

    /// <summary>For authoring tools: true if <see cref="BaseAbilities"/> has a null entry.</summary>
    public bool IsAbilityNone() => BaseAbilities != null && Array.Exists(BaseAbilities, ability => ability == null);
}
