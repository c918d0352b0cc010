using QUON.Common;
using QUON.Util;

namespace Client.Tests.Foundation.Pools;

public sealed class CollectionPoolTests
{
    [Fact]
    public void Claim_picks_the_list_with_the_best_capacity()
    {
        ListPool<Guid>.Clear();
        foreach (int capacity in new[] { 4, 200, 8 })
            ListPool<Guid>.Release(new List<Guid>(capacity));
        Assert.Equal(8, ListPool<Guid>.Claim(10).Capacity);
        ListPool<Guid>.Release(new List<Guid>(16));
        Assert.Equal(16, ListPool<Guid>.Claim(10).Capacity);
        Assert.Equal(2, ListPool<Guid>.GetSize());
        ListPool<Guid>.Warmup(3, 10_000);
        Assert.Equal(2, ListPool<Guid>.GetSize());
        Assert.Equal(10_000, ListPool<Guid>.Claim(9_000).Capacity);

        List<Guid>? list = [Guid.Empty];
        List<Guid> same = list;
        ListPool<Guid>.Release(ref list);
        Assert.Null(list);
        Assert.Same(same, ListPool<Guid>.Claim());
        Assert.Empty(same);
    }

    [Fact]
    public void The_oldest_large_lists_are_dropped()
    {
        var lists = Enumerable.Range(0, 10).Select(i => new List<Uri>(6000 + i)).ToList();
        lists.ForEach(ListPool<Uri>.Release);
        Assert.Equal(6009, ListPool<Uri>.Claim(6000).Capacity);
        var left = Enumerable.Range(0, 8).Select(_ => ListPool<Uri>.Claim(5001).Capacity).Order();
        Assert.Equal([5001, 6002, 6003, 6004, 6005, 6006, 6007, 6008], left);
    }

    [Fact]
    public void Arrays_are_reused_by_length()
    {
        string[]? eight = ArrayPool<string>.Claim(5);
        string[] same = eight;
        Assert.Equal(8, eight.Length);
        ArrayPool<string>.Release(ref eight);
        Assert.Null(eight);
        string[]? again = same;
        Assert.Throws<InvalidOperationException>(() => ArrayPool<string>.Release(ref again));
        Assert.Same(same, ArrayPool<string>.Claim(7));

        string[]? hundred = ArrayPool<string>.ClaimWithExactLength(100);
        same = hundred;
        Assert.Throws<ArgumentException>(() => ArrayPool<string>.Release(ref hundred));
        ArrayPool<string>.Release(ref hundred, allowNonPowerOfTwo: true);
        Assert.Same(same, ArrayPool<string>.ClaimWithExactLength(100));

        string[]? long1 = ArrayPool<string>.ClaimWithExactLength(300), long2 = long1;
        ArrayPool<string>.Release(ref long1, true);
        ArrayPool<string>.Release(ref long2, true);

        object[]? derived = new string[8];
        Assert.Equal(
            "Expected array type Object[] but found String[]\nAre you using the correct generic class?\n",
            Assert.Throws<ArgumentException>(() => ArrayPool<object>.Release(ref derived)).Message);
        Assert.Throws<ArgumentException>(() => ArrayPool<byte>.Claim((1 << 29) + 1));
        Assert.Empty(new List<string>().ToArrayFromPool());
        Assert.Equal(["a", "b", "c"], new List<string> { "a", "b", "c" }.ToArrayFromPool());
    }

    [Fact]
    public void Claiming_and_releasing_allocates_nothing()
    {
        void Turn()
        {
            List<int>? list = ListPool<int>.Claim(100);
            int[]? power = ArrayPool<int>.Claim(100), exact = ArrayPool<int>.ClaimWithExactLength(99);
            ListPool<int>.Release(ref list);
            ArrayPool<int>.Release(ref power);
            ArrayPool<int>.Release(ref exact, true);
        }

        Assert.Equal(0, Allocations.Of(Turn, times: 1000));
    }

    [Fact]
    public void Pop_removes_the_last_element()
    {
        List<int> list = [1, 2];
        Assert.Equal((2, 1), (list.Pop(), list.Pop()));
        Assert.Throws<ArgumentOutOfRangeException>(() => list.Pop());
    }
}
