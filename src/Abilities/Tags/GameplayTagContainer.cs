using System.Runtime.InteropServices;

namespace GAS.Runtime;

/// <summary>A mutable collection of tags for game code.</summary>
public class GameplayTagContainer(params GameplayTag[] tags) : ITagCarrier
{
    public List<GameplayTag> Tags { get; } = [.. tags];

    public void AddTag(GameplayTag tag)
    {
        if (!Tags.Contains(tag))
            Tags.Add(tag);
    }

    public void AddTag(GameplayTagSet tagSet)
    {
        foreach (GameplayTag tag in tagSet.Tags)
            AddTag(tag);
    }

    public void RemoveTag(GameplayTag tag) => Tags.Remove(tag);

    public void RemoveTag(GameplayTagSet tagSet)
    {
        foreach (GameplayTag tag in tagSet.Tags)
            RemoveTag(tag);
    }

    public bool HasTag(GameplayTag tag) => TagQuery.ContainsMatch(CollectionsMarshal.AsSpan(Tags), tag);

    public bool HasAllTags(params GameplayTag[] tags) => TagQuery.HasAll(this, tags);

    public bool HasAnyTags(params GameplayTag[] tags) => TagQuery.HasAny(this, tags);

    public bool HasNoneTags(params GameplayTag[] tags) => !HasAnyTags(tags);

    public bool HasAllTags(GameplayTagSet other) => HasAllTags(other.Tags);

    /// <summary>True if any of the tags matches. Unlike the other HasAnyTags methods, also true for an empty set.</summary>
    public bool HasAnyTags(GameplayTagSet other) => other.Empty || HasAnyTags(other.Tags);

    public bool HasNoneTags(GameplayTagSet other) => HasNoneTags(other.Tags);
}
