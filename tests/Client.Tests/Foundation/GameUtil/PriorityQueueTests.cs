/*
 * Checks keyed queues by the order in which values leave, the FirstElementChanged events and the
 * raw Keys and Values. KeyedPriorityQueue takes a priority beside each value, while
 * KVPriorityQueue ranks the values themselves and lets LargestFirst reverse the order through
 * IsHigher. Each test builds its own queues, so no state passes between them.
 */
using QUON.GameUtil.Collections;

namespace Client.Tests.Foundation.GameUtil;

public sealed class PriorityQueueTests
{
    [Fact]
    public void Every_change_of_the_head_raises_the_event()
    {
        var queue = new KeyedPriorityQueue<int, string, int>();
        var changes = new List<(string?, string?)>();
        queue.FirstElementChanged += (sender, change) =>
        {
            Assert.Same(queue, sender);
            changes.Add((change.OldFirstElement, change.NewFirstElement));
        };

        queue.Enqueue(1, "five", 5);
        queue.Enqueue(2, "three", 3);
        queue.Enqueue(3, "other three", 3);
        // Smaller numbers come first, and among equal priorities the newcomer goes ahead: "other
        // three" displaces "three" although both have 3.
        Assert.Equal([(null, "five"), ("five", "three"), ("three", "other three")], changes);

        changes.Clear();
        Assert.Null(queue.Remove(9));
        Assert.Equal("five", queue.Remove(1));
        // Key 9 is absent and "five" was not at the head, so neither removal raises an event.
        Assert.Empty(changes);
        Assert.Equal("other three", queue.Peek());
        Assert.Equal(["other three", "three", null], new[] { queue.Dequeue(), queue.Dequeue(), queue.Dequeue() });
        Assert.Equal([("other three", "three"), ("three", null)], changes);
    }

    [Fact]
    public void Order_holds_through_any_mixture_of_adding_and_removing()
    {
        var random = new Random(1);
        var queue = new KeyedPriorityQueue<int, string, int>();
        var expected = new List<int>();
        for (int key = 0; key < 2000; key++)
        {
            int priority = random.Next(100);
            queue.Enqueue(key, priority.ToString(), priority);
            expected.Add(priority);
            // When key is 0, Next(0) gives 0 and the entry just added is removed. A key removed
            // earlier returns null, which leaves expected alone.
            if (key % 3 == 0 && queue.Remove(random.Next(key)) is { } removed)
                expected.Remove(int.Parse(removed));
        }

        Assert.Equal(expected.Order(), Enumerable.Range(0, queue.Count).Select(_ => int.Parse(queue.Dequeue()!)).ToList());
    }

    [Fact]
    public void Values_can_be_their_own_priorities_and_the_order_can_be_reversed()
    {
        var queue = new KVPriorityQueue<int, string>();
        var largestFirst = new LargestFirst();
        foreach (string value in new[] { "c", "b", "a" })
        {
            queue.Enqueue(value[0], value);
            largestFirst.Enqueue(value[0], value);
        }

        // Values and Keys show storage order, not sorted order: b rises above c, then a rises
        // above b, which leaves a, c, b.
        Assert.Equal(["a", "c", "b"], queue.Values);
        Assert.Equal(['a', 'c', 'b'], queue.Keys.Select(key => (char)key));
        Assert.Equal(["c", "b", "a"], new[] { largestFirst.Dequeue(), largestFirst.Dequeue(), largestFirst.Dequeue() });

        int events = 0;
        queue.FirstElementChanged += (_, _) => events++;
        // This "a" is a distinct string with equal text. Neither adding it nor clearing the queue
        // afterwards may raise the event.
        queue.Enqueue(0, new string("a"));
        queue.Clear();
        Assert.Equal((0, 0, null), (events, queue.Count, queue.Peek()));
    }

    [Fact]
    public void Searching_stops_below_the_priority()
    {
        var queue = new KeyedPriorityQueue<int, string, int>();
        foreach (int priority in new[] { 5, 1, 2 })
            queue.Enqueue(priority, priority.ToString(), priority);
        // The limit 4 rules out 5 even when the predicate accepts it, and the limit 0 rules out
        // all three entries.
        Assert.Equal("1", queue.FindByPriority(4, _ => true));
        Assert.Equal("2", queue.FindByPriority(4, value => value != "1"));
        Assert.Null(queue.FindByPriority(4, value => value == "5"));
        Assert.Null(queue.FindByPriority(0, _ => true));
    }

    private sealed class LargestFirst : KVPriorityQueue<int, string>
    {
        protected override bool IsHigher(string p1, string p2) => string.CompareOrdinal(p1, p2) >= 0;
    }
}
