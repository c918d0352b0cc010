using Engine.Hosting;
using Engine.Scene;
using QUON.Common;

namespace Client.Tests.Foundation;

public sealed class CommonCounterTests
{
    [Fact]
    public void Values_are_counted_by_key()
    {
        var counter = new CommonCounter<string, string>();
        Assert.Equal([0, 1, 1, 2],
            [counter.AddValue("a", null), counter.AddValue("a", "1"), counter.AddValue("a", "1"), counter.AddValue("a", "1", autoDelRepeat: false)]);
        counter.AddValue("b", "2");
        counter.AddValue("b", "3");
        Assert.Equal((4, 2, 4, 0),
            (counter.GetTotalCount(), counter.GetTypeCount("b"), counter.GetTypeCount(["a", "b", "c"]), counter.GetTypeCount((string[]?)null)));

        Assert.Equal(("3", "2", null), (counter.PopupValue("b"), counter.PopupValue("b"), counter.PopupValue("b")));
        Assert.Equal((2, 1, 0, 0),
            (counter.RemoveValue("a", "x"), counter.RemoveValue("a", "1"), counter.RemoveValue("a", "1"), counter.RemoveValue("a", "1")));
        Assert.Empty(counter.GetAllTypes());
        Assert.Null(counter.GetList("a"));
    }

    [Fact]
    public void One_engine_object_too_many_is_destroyed_at_once()
    {
        using var host = new HeadlessHost();
        var counter = new CommonCounter<int, object> { maxCount = 2 };
        counter.AddValue(1, new SceneObject("a"), autoDestory: true);
        counter.AddValue(1, new SceneObject("b"), autoDestory: true);
        var surplus = new SceneObject("c");
        Assert.Equal(2, counter.AddValue(1, surplus, autoDestory: true));
        Assert.True(surplus == null);
        Assert.Equal(3, counter.AddValue(1, "plain", autoDestory: true));
    }

    [Fact]
    public void Trimming_goes_from_the_newest_key_to_the_oldest()
    {
        var counter = new CommonCounter<string, string>(cacheKey: true);
        var destroyed = new List<string>();
        foreach (string value in (string[])["a1", "a2", "b1", "b2"])
            counter.AddValue(value[..1], value);
        counter.DestroyValue(3, destroyed.Add);
        Assert.Equal(["b1", "b2", "a1"], destroyed);
        Assert.Equal(["a", "b"], counter.GetAllTypes());

        // The callback may remove the value itself.
        counter.AddValue("a", "a3");
        counter.DestroyValue(0, value => counter.RemoveValue("a", value));
        Assert.Equal(["a3"], counter.GetList("a"));
        Assert.Equal(["a"], counter.GetAllTypes());
        counter.DestroyKey("a", destroyed.Add);
        Assert.Equal("a3", destroyed[^1]);
        Assert.Empty(counter.GetAllTypes());
    }

    [Fact]
    public void Without_a_key_list_nothing_is_destroyed()
    {
        using var host = new HeadlessHost();
        var counter = new CommonCounter<string, string>();
        counter.DestroyValue(1, Assert.Fail);
        Assert.Empty(host.Entries);
        counter.AddValue("a", "1");
        counter.DestroyValue(1, Assert.Fail);
        counter.DestroyKey("a", Assert.Fail);
        Assert.Equal(["mKeyList can't be null !!!!!", "mKeyList can't be null !!!!!"], host.Entries.Select(entry => entry.Text));
        Assert.Equal(1, counter.GetTotalCount());
    }

    [Fact]
    public void Destroying_a_counted_value_may_remove_other_keys()
    {
        var counter = new CommonCounter<string, string>(cacheKey: true);
        foreach (string key in (string[])["a", "b", "c"])
            counter.AddValue(key, key);
        counter.DestroyValue(3, _ =>
        {
            counter.RemoveType("a");
            counter.RemoveType("b");
        });
        Assert.Equal(0, counter.GetTotalCount());
    }
}
