namespace GAS.Runtime;

/// <summary>An asset and the class of its ability, for the game.</summary>
public struct AbilityInstanceInfo
{
    public AbilityAsset abilityAsset;
    public Type abilityType;
}
