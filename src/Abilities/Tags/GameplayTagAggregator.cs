using System.Runtime.InteropServices;
using GAS.General;

namespace GAS.Runtime;

/// <summary>An entity's current tags: its fixed tags, plus those granted by its active effects and abilities.</summary>
public class GameplayTagAggregator(AbilitySystemComponent owner) : ITagCarrier
{
    private static readonly Pool sourceLists = new(typeof(List<object>), 1024);

    // Each tag maps to the effects and abilities that grant it; the entry is removed with its last source.
    private readonly Dictionary<GameplayTag, List<object>> granted = [];
    private readonly List<GameplayTag> fixedTags = [];
    private bool isEnabled;

    /// <summary>Replaces the fixed tags without re-evaluating the owner's effects.</summary>
    public void Init(GameplayTag[] tags)
    {
        fixedTags.Clear();
        fixedTags.AddRange(tags);
    }

    public void AddFixedTag(GameplayTag tag) => Notify(AddFixed(tag));

    public void AddFixedTag(GameplayTagSet tagSet)
    {
        bool changed = false;
        foreach (GameplayTag tag in tagSet.Tags)
            changed |= AddFixed(tag);
        Notify(changed);
    }

    public void RemoveFixedTag(GameplayTag tag) => Notify(RemoveFixed(tag));

    public void RemoveFixedTag(GameplayTagSet tagSet)
    {
        bool changed = false;
        foreach (GameplayTag tag in tagSet.Tags)
            changed |= RemoveFixed(tag);
        Notify(changed);
    }

    /// <summary>Adds an effect's granted tags when it activates.</summary>
    public void ApplyGameplayEffectDynamicTag(GameplayEffectSpec effectSpec) =>
        GrantAll(effectSpec, effectSpec.GameplayEffect.TagContainer.GrantedTags);

    public void RestoreGameplayEffectDynamicTags(GameplayEffectSpec effectSpec) =>
        RestoreDynamicTags(effectSpec, effectSpec.GameplayEffect.TagContainer.GrantedTags);

    /// <summary>Adds an ability's activation-owned tags when it activates.</summary>
    public void ApplyGameplayAbilityDynamicTag(AbilitySpec abilitySpec) => GrantAll(abilitySpec, abilitySpec.Ability.Tag.ActivationOwnedTag);

    public void RestoreGameplayAbilityDynamicTags(AbilitySpec abilitySpec) => RestoreDynamicTags(abilitySpec, abilitySpec.Ability.Tag.ActivationOwnedTag);

    /// <summary>Removes a source's grants of these tags. A tag stays as long as another source grants it.</summary>
    public void RestoreDynamicTags(object source, GameplayTagSet tagSet)
    {
        bool changed = false;
        foreach (GameplayTag tag in tagSet.Tags)
            changed |= RemoveSource(tag, source);
        Notify(changed);
    }

    public bool HasTag(GameplayTag tag) =>
        TagQuery.ContainsMatch(CollectionsMarshal.AsSpan(fixedTags), tag) || IsGranted(tag);

    public bool HasAllTags(params GameplayTag[] tags) => TagQuery.HasAll(this, tags);

    public bool HasAnyTags(params GameplayTag[] tags) => TagQuery.HasAny(this, tags);

    public bool HasNoneTags(params GameplayTag[] tags) => !HasAnyTags(tags);

    public bool HasAllTags(GameplayTagSet other) => HasAllTags(other.Tags);

    public bool HasAnyTags(GameplayTagSet other) => HasAnyTags(other.Tags);

    public bool HasNoneTags(GameplayTagSet other) => !HasAnyTags(other.Tags);

    /// <summary>True if a granted or fixed tag has exactly this name.</summary>
    public bool HasTagName(string tagName)
    {
        foreach (GameplayTag tag in granted.Keys)
        {
            if (tag.Name == tagName)
                return true;
        }

        foreach (GameplayTag tag in fixedTags)
        {
            if (tag.Name == tagName)
                return true;
        }

        return false;
    }

    /// <summary>Makes tag changes activate and deactivate the owner's effects.</summary>
    internal void Enable() => isEnabled = true;

    internal void Disable() => isEnabled = false;

    private bool IsGranted(GameplayTag wanted)
    {
        if (granted.Count == 0)
            return false;
        foreach (GameplayTag tag in granted.Keys)
        {
            if (tag.HasTag(wanted))
                return true;
        }

        return false;
    }

    /// <summary>Removes a source from a tag. Returns true if it was the last one.</summary>
    private bool RemoveSource(GameplayTag tag, object source)
    {
        if (!granted.TryGetValue(tag, out List<object>? sources))
            return false;
        sources.Remove(source);
        if (sources.Count > 0)
            return false;
        granted.Remove(tag);
        sourceLists.Return(sources);
        return true;
    }

    /// <summary>Adds a fixed tag and drops all grants of it. Returns true if anything changed.</summary>
    private bool AddFixed(GameplayTag tag)
    {
        bool isNew = !fixedTags.Contains(tag);
        if (isNew)
            fixedTags.Add(tag);
        return isNew | granted.Remove(tag);
    }

    private bool RemoveFixed(GameplayTag tag) => fixedTags.Remove(tag) | granted.Remove(tag);

    private void GrantAll(object source, GameplayTagSet tagSet)
    {
        bool changed = false;
        foreach (GameplayTag tag in tagSet.Tags)
            changed |= Grant(tag, source);
        Notify(changed);
    }

    private bool Grant(GameplayTag tag, object source)
    {
        if (fixedTags.Contains(tag))
            return false;
        if (!granted.TryGetValue(tag, out List<object>? sources))
            granted[tag] = sources = (List<object>)sourceLists.Get();
        if (sources.Contains(source))
            return false;
        sources.Add(source);
        return true;
    }

    private void Notify(bool changed)
    {
        // Tags change in the middle of other operations, which an attribute that can't be recomputed must not break off.
        if (changed && isEnabled)
            Callbacks.Run(static effects => effects.RefreshGameplayEffectState(), owner.GameplayEffectContainer);
    }
}
