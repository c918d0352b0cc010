using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Scene;

public sealed class SignalTests
{
    [Fact]
    public void Invoke_calls_the_bindings_and_listeners_that_it_began_with_unless_they_are_removed()
    {
        using var host = new HeadlessHost();
        var panel = new SceneObject("panel").Add<Panel>();
        panel.Chosen.Bindings = [new SignalBinding(panel, "Choose"), new SignalBinding(panel, "Missing"), new SignalBinding(panel, "Grow")];
        panel.Chosen.Add(number => panel.Calls.Add($"listener {number}"));
        panel.Chosen.Add(Fails);
        panel.Chosen.Add(Fails);
        panel.Chosen.Remove(Fails);
        panel.Calls.Clear();
        panel.Chosen.Invoke(3);
        Assert.Equal("Choose 3 Grow listener 3", panel.Taken());
        Assert.Equal(2, host.Entries.Count);
        panel.Chosen.Bindings = [new SignalBinding(panel, "Choose"), new SignalBinding(panel, "Close"), new SignalBinding(panel, "Missing")];
        panel.Chosen.Invoke(4);
        Assert.Equal("Choose 4 Close", panel.Taken());
        panel.Chosen.Invoke(5);
        Assert.Equal("late 5", panel.Taken());

        static void Fails(int number) => throw new FormatException();
    }

    private sealed class Panel : Recorder
    {
        public Signal<int> Chosen = new();

        private void Choose(int number) => Calls.Add($"Choose {number}");

        private void Grow()
        {
            Calls.Add("Grow");
            Chosen.Add(number => Calls.Add($"added {number}"));
        }

        private void Close()
        {
            Calls.Add("Close");
            Chosen.Clear();
            Chosen.Add(number => Calls.Add($"late {number}"));
        }
    }
}
