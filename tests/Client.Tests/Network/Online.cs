using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using Services;

namespace Client.Tests.Network;

/// <summary>A client in a world of its own, beside the servers that it talks to.</summary>
internal sealed class Online : IDisposable
{
    public Online() => new SceneObject("Launcher").Add<Driver>();

    public LocalServices Services { get; } = LocalServices.Start();

    public HeadlessHost Host { get; } = new();

    /// <summary>Everything that was logged, without the harmless lines.</summary>
    public IEnumerable<string> Complaints => Host.Entries.Where(entry => entry.Kind != LogKind.Info).Select(entry => entry.Text);

    public void Until(Func<bool> test, float realSeconds = 10) => Assert.True(Host.StepUntil(test, realSeconds), "This took too long.");

    public void Dispose()
    {
        Host.Dispose();
        Services.Dispose();
    }

    /// <summary>Calls the managers in every frame, as the launcher does.</summary>
    private sealed class Driver : StageBehaviour
    {
        protected override void OnFrame() => MgrBase.UpdateAll(Time.Delta);
    }
}
