namespace GAS.Runtime;

/// <summary>Counts the grants of an ability: by game code and by effects. The entity loses the ability when the last one ends.</summary>
internal sealed class AbilityGrants
{
    private readonly int[] counts = new int[(int)GrantedAbilityRemovePolicy.WhenCancelOrEnd + 1];

    /// <summary>Adds a grant that ends according to the policy. None is permanent, and also stands for grants by game code.</summary>
    public void Add(GrantedAbilityRemovePolicy policy) => counts[(int)policy]++;

    /// <summary>Ends one grant. Returns true if it was the last.</summary>
    public bool Remove(GrantedAbilityRemovePolicy policy)
    {
        counts[(int)policy]--;
        return IsEmpty;
    }

    /// <summary>Ends the grants that last until the ability ends. Returns true if there were any and none is left.</summary>
    public bool RemoveAtEnd() => RemoveAll(GrantedAbilityRemovePolicy.WhenEnd);

    public bool RemoveAtCancel() => RemoveAll(GrantedAbilityRemovePolicy.WhenCancel);

    private bool IsEmpty => Array.TrueForAll(counts, static count => count == 0);

    private bool RemoveAll(GrantedAbilityRemovePolicy policy)
    {
        int ended = counts[(int)policy] + counts[(int)GrantedAbilityRemovePolicy.WhenCancelOrEnd];
        counts[(int)policy] = counts[(int)GrantedAbilityRemovePolicy.WhenCancelOrEnd] = 0;
        return ended > 0 && IsEmpty;
    }
}
