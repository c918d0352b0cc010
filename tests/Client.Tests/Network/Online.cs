using System.Diagnostics;
using System.Runtime.CompilerServices;
using Engine.Application;
using Engine.Assets;
using Engine.Hosting;
using Engine.Scene;
using Microsoft.Extensions.Time.Testing;
using Services;

namespace Client.Tests.Network;

/// <summary>A headless client with its own local servers.</summary>
internal sealed class Online : IDisposable
{
    // Long enough that only a hanging test reaches it, even on a slow machine.
    private static readonly TimeSpan timeout = TimeSpan.FromMinutes(2);

    public Online()
    {
        HttpExchange.Clock = Clock;
        new SceneObject("Launcher").Add<Driver>();
    }

    public LocalServices Services { get; } = LocalServices.Start();

    public HeadlessHost Host { get; } = new();

    /// <summary>The clock for HTTP timeouts. It is frozen until a test advances it.</summary>
    public FakeTimeProvider Clock { get; } = new();

    /// <summary>The logged warnings and errors.</summary>
    public IEnumerable<string> WarningsAndErrors => Host.Entries.Where(entry => entry.Kind != LogKind.Info).Select(entry => entry.Text);

    /// <summary>Steps frames of <paramref name="frame"/> seconds until the condition is true.</summary>
    public void Until(Func<bool> test, float frame = 1f / 60, [CallerArgumentExpression(nameof(test))] string text = "")
    {
        long start = Stopwatch.GetTimestamp();
        while (!test())
        {
            Assert.True(Stopwatch.GetElapsedTime(start) < timeout, $"Timed out after {timeout.TotalSeconds} s waiting for {text}");
            Step(frame);
        }
    }

    /// <summary>Steps one frame, yielding the CPU to the server and worker threads.</summary>
    public void Step(float frame = 1f / 60)
    {
        Thread.Sleep(1);
        Host.Step(frame);
    }

    /// <summary>Replaces the scene, which destroys all objects that aren't kept.</summary>
    public void LoadEmptyScene()
    {
        string path = Folders.Temporary + "/empty.bundle";
        if (!File.Exists(path))
        {
            Bundle.Write(path, [("empty.scene", "[]"u8.ToArray())]);
            Bundle.Open(path);
        }

        Loading<string> scene = Scenes.Load("empty");
        Host.WaitUntil(() => scene.IsDone);
    }

    public void Dispose()
    {
        Host.Dispose();
        Services.Dispose();
        HttpExchange.Clock = TimeProvider.System;
    }

    /// <summary>Updates the managers every frame, as the launcher does.</summary>
    private sealed class Driver : StageBehaviour
    {
        protected override void OnFrame() => MgrBase.UpdateAll(Time.Delta);
    }
}
