namespace GAS.Runtime;

/// <summary>An immutable set of tags.</summary>
public readonly struct GameplayTagSet : ITagCarrier
{
    private readonly GameplayTag[]? tags;

    public GameplayTagSet(string[] names) => tags = Array.ConvertAll(names, static name => new GameplayTag(name));

    /// <summary>Wraps the array without copying it. Null gives an empty set.</summary>
    public GameplayTagSet(params GameplayTag[]? tags) => this.tags = tags;

    public GameplayTag[] Tags => tags ?? [];

    public bool Empty => tags is not { Length: > 0 };

    public bool HasTag(GameplayTag tag) => TagQuery.ContainsMatch(tags, tag);

    public bool HasAllTags(params GameplayTag[] tags) => TagQuery.HasAll(this, tags);

    public bool HasAnyTags(params GameplayTag[] tags) => TagQuery.HasAny(this, tags);

    public bool HasNoneTags(params GameplayTag[] tags) => !HasAnyTags(tags);

    public bool HasAllTags(GameplayTagSet other) => HasAllTags(other.Tags);

    public bool HasAnyTags(GameplayTagSet other) => HasAnyTags(other.Tags);

    public bool HasNoneTags(GameplayTagSet other) => !HasAnyTags(other.Tags);
}
