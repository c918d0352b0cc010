using Engine.Hosting;
using QUON.Common;

namespace Client.Tests.Foundation;

public sealed class SimplePoolTests
{
    [Fact]
    public void Objects_are_reused_oldest_first_up_to_the_capacity()
    {
        using var host = new HeadlessHost();
        int made = 0, reset = 0;
        SimplePool pools = SimplePool.GetInstance();
        pools.Register(() => new Thing(++made), _ => reset++, poolCapacity: 2);
        pools.Register<Thing>(null, null, poolCapacity: 100);
        Thing[] things = [SimplePool.Rent<Thing>(), SimplePool.Rent<Thing>(), SimplePool.Rent<Thing>()];
        Array.ForEach(things, SimplePool.Recycle);
        SimplePool.Recycle<Thing>(null);
        Assert.Equal((3, 3), (made, reset));

        Assert.Same(things[0], SimplePool.Rent<Thing>());
        Assert.Same(things[1], SimplePool.Rent<Thing>());
        Assert.Equal(4, SimplePool.Rent<Thing>().Number);

        pools.DeletePool<Thing>();
        Assert.Equal(0, SimplePool.Rent<Thing>().Number);
    }

    [Fact]
    public void A_change_of_scene_empties_only_the_pools_that_ask_for_it()
    {
        using var host = new HeadlessHost();
        SimplePool pools = SimplePool.GetInstance();
        pools.Register<Thing>(null, null, 0, clearWhenChangeScene: false);
        var kept = new Thing();
        var dropped = new Other();
        SimplePool.Recycle(kept);
        SimplePool.Recycle(new Thing());
        SimplePool.Recycle(dropped);
        pools.OnChangeScene();
        Assert.Same(kept, SimplePool.Rent<Thing>());
        Assert.NotSame(dropped, SimplePool.Rent<Other>());

        SimplePool.Recycle(kept);
        pools.ClearAll();
        Assert.NotSame(kept, SimplePool.Rent<Thing>());
    }

    [Fact]
    public void Renting_and_recycling_allocates_nothing()
    {
        using var host = new HeadlessHost();
        Assert.Equal(0, Allocations.Of(() => SimplePool.Recycle(SimplePool.Rent<Thing>()), times: 1000));
    }

    private sealed class Thing(int number)
    {
        public Thing() : this(0) { }

        public int Number { get; } = number;
    }

    private sealed class Other;

    [Fact]
    public void A_reset_function_may_recycle_parts_while_the_pools_are_cleared()
    {
        using var host = new HeadlessHost();
        SimplePool pools = SimplePool.GetInstance();
        bool recycled = false;
        pools.Register<Thing>(null, _ =>
        {
            var clearing = new Thread(pools.ClearAll);
            clearing.Start();
            SpinWait.SpinUntil(() => clearing.ThreadState is ThreadState.WaitSleepJoin or ThreadState.Stopped);
            // On another thread, so that the test fails instead of hanging.
            recycled = Task.Run(() => SimplePool.Recycle(new Other())).Wait(TimeSpan.FromSeconds(Waiting.Timeout));
        });
        SimplePool.Recycle(new Thing());
        Assert.True(recycled);
    }
}
