/*
 * Compares QUONRandom's draws with known MT19937 outputs, or with a second generator of the same
 * seed whose raw draws are reduced by hand. The two generators must advance in step, so the order
 * of the assertions matters.
 */
using QUON.GameUtil.Random;

namespace Client.Tests.Foundation.GameUtil;

public sealed class RandomTests
{
    [Fact]
    public void The_sequence_matches_MT19937_after_the_first_624_draws()
    {
        var random = new QUONRandom(5489);
        uint[] drawn = [.. Enumerable.Range(0, 626).Select(_ => random.Random())];
        Assert.Equal([3499211612, 581869302], drawn[624..]);

        random.seed = 5489;
        Assert.Equal(drawn[0], random.Next());
        Assert.Equal(0u, new QUONRandom(0).Next());
        Assert.Equal(uint.MaxValue, new QUONRandom(-1).seed);
    }

    [Fact]
    public void Bounded_draws_are_derived_from_the_raw_sequence()
    {
        var random = new QUONRandom(1);
        var raw = new QUONRandom(1);
        // Equal bounds must consume no draw, otherwise the next assertion would compare different
        // positions in the sequence.
        Assert.Equal(7u, random.Next(7, 7));
        Assert.Equal(raw.Next(), random.Next(0));
        Assert.Equal(raw.Next() % 10, random.Next(-10));
        // Reversed bounds are swapped and both are inclusive: 5 + raw % 6 covers 5 to 10.
        Assert.Equal(5 + raw.Next() % 6, random.Next(10, 5));
        Assert.Equal(raw.Next(), random.Next(0, uint.MaxValue));
        Assert.Equal(raw.Next() % 10001, random.NextPercent());
    }

    [Fact]
    public void Choice_returns_an_element_or_the_default()
    {
        Assert.Equal(0, BaseRandomHelper.Choice<int>([]));
        Assert.Equal("a", BaseRandomHelper.Choice(["a"]));
    }
}
