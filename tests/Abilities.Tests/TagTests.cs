using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class TagTests
{
    [Fact]
    public void A_tag_has_a_stable_hash_and_lists_its_ancestors()
    {
        Assert.Equal(1099313834, Tag("abc").HashCode);
        GameplayTag tag = Tag("A.B.C");
        Assert.Equal(("C", false, Tag("A.B").HashCode), (tag.ShortName, tag.Root, tag.AncestorHashCodes[1]));
        Assert.Equal(["A", "A."], Tag("A..B").AncestorNames);
        Assert.True(Tag("A").Root);
        Assert.False(default(GameplayTag).HasTag(tag));
    }

    [Theory]
    [InlineData("A.B", "A", true, false)]
    [InlineData("A.B", "A.B", true, false)]
    [InlineData("A", "A.B", false, true)]
    [InlineData("A.B.C", "A", true, false)]
    [InlineData("A.B", "A.C", false, false)]
    [InlineData("AB", "A", false, false)]
    public void A_tag_matches_itself_and_its_ancestors(string a, string b, bool has, bool isAbove) =>
        Assert.Equal((has, isAbove), (Tag(a).HasTag(Tag(b)), Tag(a).IsDescendantOf(Tag(b))));

    [Fact]
    public void Queries_with_an_empty_tag_set_have_fixed_results()
    {
        using var host = new HeadlessHost();
        var none = new GameplayTagSet((GameplayTag[]?)null);
        var set = new GameplayTagSet(Tag("A"));
        var bag = new GameplayTagContainer(Tag("A"));
        GameplayTagAggregator entity = Entity().GameplayTagAggregator;
        Assert.Equal((true, false, true), (set.HasAllTags(none), set.HasAnyTags(none), set.HasNoneTags(none)));
        Assert.Equal((true, true, true), (bag.HasAllTags(none), bag.HasAnyTags(none), bag.HasNoneTags(none)));
        Assert.False(bag.HasAnyTags([]));
        Assert.Equal((true, false, true), (entity.HasAllTags(none), entity.HasAnyTags(none), entity.HasNoneTags(none)));
    }

    [Fact]
    public void A_granted_tag_stays_until_its_last_source_ends()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        GameplayEffect stun = new(new InfiniteGameplayEffectData("stun", 0) { GrantedTags = [Tag("State.Stun"), Tag("State.Stun")] });
        GameplayEffectSpec first = entity.ApplyGameplayEffectToSelf(stun)!, second = entity.ApplyGameplayEffectToSelf(stun)!;
        entity.RemoveGameplayEffect(first);
        Assert.True(entity.HasTag(Tag("State")));
        entity.RemoveGameplayEffect(second);
        Assert.False(entity.HasTag(Tag("State")));
    }

    [Fact]
    public void Adding_a_fixed_tag_drops_existing_grants_of_it()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.ApplyGameplayEffectToSelf(new GameplayEffect(new InfiniteGameplayEffectData("stun", 0) { GrantedTags = [Tag("X")] }));
        entity.AddFixedTag(Tag("X"));
        Assert.True(entity.HasTag(Tag("X")));
        entity.RemoveFixedTag(Tag("X"));
        Assert.False(entity.HasTag(Tag("X")));
    }

    [Fact]
    public void A_tag_is_found_by_its_ancestor_but_not_by_the_ancestor_s_name()
    {
        using var host = new HeadlessHost();
        GameplayTagAggregator tags = Entity("entity", Tag("A.B")).GameplayTagAggregator;
        Assert.Equal((true, true, false), (tags.HasTag(Tag("A")), tags.HasTagName("A.B"), tags.HasTagName("A")));
    }
}
