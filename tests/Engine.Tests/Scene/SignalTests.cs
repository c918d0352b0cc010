using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Scene;

public sealed class SignalTests
{
    [Fact]
    public void Invoke_uses_a_snapshot_of_the_bindings_and_listeners()
    {
        using var host = new HeadlessHost();
        var panel = new SceneObject("panel").Add<Panel>();
        panel.Chosen.Bindings = [new SignalBinding(panel, "Choose"), new SignalBinding(panel, "Close"), new SignalBinding(panel, "Missing")];
        panel.Chosen.Add(number => panel.Calls.Add($"listener {number}"));
        panel.Chosen.Add(Fails);
        panel.Chosen.Add(Fails);
        panel.Chosen.Remove(Fails);
        panel.Calls.Clear();
        panel.Chosen.Invoke(3);
        Assert.Equal("Choose 3 Close listener 3", panel.Taken());
        Assert.Equal(2, host.Entries.Count);
        panel.Chosen.Invoke(4);
        Assert.Equal("late 4", panel.Taken());

        static void Fails(int number) => throw new FormatException();
    }

    private sealed class Panel : Recorder
    {
        public Signal<int> Chosen = new();

        private void Choose(int number) => Calls.Add($"Choose {number}");

        private void Close()
        {
            Calls.Add("Close");
            Chosen.Clear();
            Chosen.Add(number => Calls.Add($"late {number}"));
        }
    }
}
