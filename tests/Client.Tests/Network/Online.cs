using System.Diagnostics;
using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using Microsoft.Extensions.Time.Testing;
using Services;

namespace Client.Tests.Network;

/// <summary>A client in a world of its own, beside the servers that it talks to.</summary>
internal sealed class Online : IDisposable
{
    // Only a test that hangs meets it, on a slow machine too.
    private static readonly TimeSpan longest = TimeSpan.FromMinutes(2);

    public Online()
    {
        HttpExchange.Clock = Clock;
        new SceneObject("Launcher").Add<Driver>();
    }

    public LocalServices Services { get; } = LocalServices.Start();

    public HeadlessHost Host { get; } = new();

    /// <summary>By which threads give a silent server up. It stands until a test moves it.</summary>
    public FakeTimeProvider Clock { get; } = new();

    /// <summary>Everything that was logged, without the harmless lines.</summary>
    public IEnumerable<string> Complaints => Host.Entries.Where(entry => entry.Kind != LogKind.Info).Select(entry => entry.Text);

    /// <summary>Runs frames of so many seconds until a test holds.</summary>
    public void Until(Func<bool> test, float frame = 1f / 60)
    {
        long start = Stopwatch.GetTimestamp();
        while (!test())
        {
            Assert.True(Stopwatch.GetElapsedTime(start) < longest, "This never comes.");
            // Servers and workers need the processor too.
            Thread.Sleep(1);
            Host.Step(frame);
        }
    }

    public void Dispose()
    {
        Host.Dispose();
        Services.Dispose();
        HttpExchange.Clock = TimeProvider.System;
    }

    /// <summary>Calls the managers in every frame, as the launcher does.</summary>
    private sealed class Driver : StageBehaviour
    {
        protected override void OnFrame() => MgrBase.UpdateAll(Time.Delta);
    }
}
