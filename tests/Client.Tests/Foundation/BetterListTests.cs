namespace Client.Tests.Foundation;

public sealed class BetterListTests
{
    [Fact]
    public void The_buffer_doubles_and_survives_Clear()
    {
        var list = new BetterList<int>();
        Assert.Empty(list);
        Assert.Throws<NullReferenceException>(() => list[0]);
        for (int i = 0; i < 33; i++)
            list.Add(i);
        Assert.Equal(64, list.buffer!.Length);
        Assert.Equal(Enumerable.Range(0, 33), list);

        list.Clear();
        Assert.Equal((0, 64, 5), (list.Count, list.buffer.Length, list[5]));
        Assert.Throws<IndexOutOfRangeException>(() => list[64]);
        list.Release();
        Assert.Null(list.buffer);
        Assert.Throws<ArgumentNullException>(() => list.CopyTo([], 0));
    }

    [Fact]
    public void Elements_are_inserted_found_and_removed()
    {
        BetterList<string?> list = ["a", null, "b"];
        Assert.Equal((false, -1, 2), (list.Contains(null), list.IndexOf(null), list.IndexOf("b")));
        Assert.True(list.Remove(null));
        Assert.False(list.Remove("c"));
        Assert.Equal(["a", "b"], list);
        Assert.Null(list.buffer![2]);

        list.Insert(1, "x");
        list.Insert(-1, "y");
        list.Insert(9, "z");
        list.RemoveAt(0);
        list.RemoveAt(7);
        Assert.Equal(["x", "b", "y", "z"], list);
    }

    [Fact]
    public void Pop_and_Peek_use_the_last_element()
    {
        var list = new BetterList<string>();
        Assert.Throws<StackOverflowException>(() => list.Pop());
        list.Add("a");
        Assert.Equal(("a", "a", 0), (list.Peek(), list.Pop(), list.Count));
        Assert.Null(list.buffer![0]);
        Assert.Throws<StackOverflowException>(() => list.Peek());
    }

    [Fact]
    public void ToArray_returns_the_trimmed_buffer_itself()
    {
        BetterList<int> list = [1, 2, 3];
        int[]? array = list.ToArray();
        Assert.Equal([1, 2, 3], array!);
        Assert.Same(array, list.buffer);
        list.Clear();
        Assert.Null(list.ToArray());
        Assert.Null(list.buffer);
    }

    [Fact]
    public void Sorting_keeps_the_order_of_equals()
    {
        BetterList<string> list = ["c1", "a1", "b1", "a2", "c2", "b2", "a3"];
        list.Sort((left, right) => left[0] - right[0]);
        Assert.Equal(["a1", "a2", "a3", "b1", "b2", "c1", "c2"], list);
        int compared = 0;
        list.Sort((_, _) => compared++ * 0);
        Assert.Equal(6, compared);
    }

    [Fact]
    public void Sorting_ends_even_if_the_comparer_never_finds_elements_equal()
    {
        var list = new BetterList<int>();
        list.Add(1);
        list.Add(1);
        int calls = 0;
        list.Sort((a, b) => ++calls > 1000 ? throw new InvalidOperationException("The sorting never ends.") : a < b ? -1 : 1);
        Assert.Equal([1, 1], list);
    }
}
