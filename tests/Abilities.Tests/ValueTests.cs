namespace Abilities.Tests;

public sealed class ValueTests
{
    [Fact]
    public void The_entry_with_the_highest_priority_supplies_the_value()
    {
        var value = new PriorityValue<int>();
        var received = new List<(int, int)>();
        value.RegisterPostValueChanged((old, now) => received.Add((old, now)));
        Assert.Equal(("@default", int.MinValue, 0), (value.CurrentKey, value.CurrentPriority, value.CurrentValue));
        Assert.Equal(10, value.Add("a", 5, 10));
        Assert.Equal(10, value.Add("b", 5, 20));
        Assert.Equal(10, value.AddOrSet("a", 5, 10));
        Assert.Equal(20, value.Remove("a"));
        Assert.Equal(0, value.AddOrSet("b", int.MinValue, 30));
        Assert.Equal(0, value.Remove("gone"));
        Assert.Equal(7, value.SetDefaultValue(7));
        Assert.Equal(7, value.SetDefault(int.MinValue, 7));
        Assert.Equal([(0, 10), (10, 20), (20, 0), (0, 7)], received);
        value.Dispose();
        Assert.Equal(9, value.Add("c", 1, 9));
        Assert.Equal(4, received.Count);
    }

    [Fact]
    public void Duplicate_and_blank_keys_are_rejected()
    {
        var value = new PriorityValue<int>(1, 2);
        value.Add("a", 5, 10);
        Assert.Equal("Key a already exists.", Assert.Throws<ArgumentException>(() => value.Add("a", 6, 1)).Message);
        Assert.Equal("key", Assert.Throws<ArgumentNullException>(() => value.AddOrSet(" ", 6, 1)).ParamName);
        Assert.Equal(10, value.CurrentValue);
        Assert.Equal("Data { Key = a, Priority = 5, Value = 10 }", new PriorityValue<int>.Data("a", 5, 10).ToString());
    }

    [Fact]
    public void A_toggle_adds_updates_and_removes_its_entry()
    {
        var value = new PriorityValue<int>();
        using var toggle = new PriorityValueToggle<int>(value, "a", 1, 5);
        value.Add("b", 2, 6);
        toggle.Value = 7;
        toggle.IsEnabled = true;
        Assert.Equal(6, value.CurrentValue);
        toggle.Priority = 3;
        Assert.Equal(7, value.CurrentValue);
        toggle.Dispose();
        Assert.Equal(6, value.CurrentValue);
    }

    [Fact]
    public void An_observable_value_reports_each_assignment()
    {
        var value = new ObservableValue<int>(1);
        var received = new List<(int, int)>();
        value.OnValueChanged += (old, now) => received.Add((old, now));
        value.Value = 1;
        value.Value = 2;
        Assert.Equal([(1, 1), (1, 2)], received);
    }
}
