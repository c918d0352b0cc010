namespace GAS.Runtime;

/// <summary>A bag of tags that the game fills and empties.</summary>
public class GameplayTagContainer(params GameplayTag[] tags)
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

    public bool HasTag(GameplayTag tag)
    {
        foreach (GameplayTag own in Tags)
        {
            if (own.HasTag(tag))
                return true;
        }

        return false;
    }

    public bool HasAllTags(params GameplayTag[] tags)
    {
        foreach (GameplayTag tag in tags)
        {
            if (!HasTag(tag))
                return false;
        }

        return true;
    }

    public bool HasAnyTags(params GameplayTag[] tags)
    {
        foreach (GameplayTag tag in tags)
        {
            if (HasTag(tag))
                return true;
        }

        return false;
    }

    public bool HasNoneTags(params GameplayTag[] tags) => !HasAnyTags(tags);

    public bool HasAllTags(GameplayTagSet other) => HasAllTags(other.Tags);

    /// <summary>Unlike everywhere else, an empty set is answered with true here.</summary>
    public bool HasAnyTags(GameplayTagSet other) => other.Empty || HasAnyTags(other.Tags);

    public bool HasNoneTags(GameplayTagSet other) => HasNoneTags(other.Tags);
}
