namespace GAS.Runtime;

/// <summary>Counts whom an entity has an ability from. It loses the ability with the last of them.</summary>
internal sealed class AbilityGrants
{
    private readonly int[] counts = new int[(int)GrantedAbilityRemovePolicy.WhenCancelOrEnd + 1];

    /// <summary>Adds a grant that ends by this policy; None stands for the entity's own abilities.</summary>
    public void Add(GrantedAbilityRemovePolicy policy) => counts[(int)policy]++;

    /// <summary>Ends one grant. Returns true if it was the last.</summary>
    public bool Remove(GrantedAbilityRemovePolicy policy)
    {
        counts[(int)policy]--;
        return IsEmpty;
    }

    /// <summary>Ends the grants that last until the ability ends. Returns true if there were any and no others.</summary>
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
