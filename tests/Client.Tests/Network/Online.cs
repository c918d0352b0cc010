using Engine.Hosting;
using Services;

namespace Client.Tests.Network;

/// <summary>A client in a world of its own, beside the servers that it talks to.</summary>
internal sealed class Online : IDisposable
{
    public LocalServices Services { get; } = LocalServices.Start();

    public HeadlessHost Host { get; } = new();

    /// <summary>Everything that was logged, without the harmless lines.</summary>
    public IEnumerable<string> Complaints => Host.Entries.Where(entry => entry.Kind != Engine.Application.LogKind.Info).Select(entry => entry.Text);

    public void Until(Func<bool> test, float realSeconds = 10) => Assert.True(Host.StepUntil(test, realSeconds), "This took too long.");

    public void Dispose()
    {
        Host.Dispose();
        Services.Dispose();
    }
}
