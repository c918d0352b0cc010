namespace GAS.Runtime;

/// <summary>Pairs an ability asset with its ability class. Only game code uses it.</summary>
public struct AbilityInstanceInfo
{
    public AbilityAsset abilityAsset;
    public Type abilityType;
}
