/*
 * Gives effect tests their own small packages and a client in which time moves only as the test
 * says. Step pairs each host frame with an update of the particle manager, which nothing else here
 * drives. Loaded rents an effect and runs only the host until its copy arrives.
 */
using Client.Tests.Resources;
using Engine.Hosting;
using QUON.Common;

namespace Client.Tests.Actors;

/// <summary>Packages with effects, and a client that drives their manager.</summary>
internal sealed class GameEffects : IDisposable
{
    private readonly GamePackages packages = new();

    public GameEffects()
    {
        foreach (var (path, content) in ActorContent.Effects())
            packages.Add(path, content);
        packages.Add("Main/bundles.json", """[{ "path": "", "builtIn": true }]""").Build();
        Host = packages.Start();
    }

    public HeadlessHost Host { get; }

    public ParticleManager Manager => ParticleManager.Instance;

    /// <summary>A frame with the manager's own step in it.</summary>
    public void Step(float seconds = 1f / 60, int frames = 1)
    {
        for (int i = 0; i < frames; i++)
        {
            // The host's frame comes first, then the manager's update with the same time, once per
            // frame.
            Host.Step(seconds);
            Manager.OnUpdate(seconds);
        }
    }

    /// <summary>An effect whose copy has come.</summary>
    public ParticleInstance Loaded(string name, EParticleType type = EParticleType.Other)
    {
        ParticleInstance effect = Manager.GetParticleInstance(name, type, 0)!;
        bool isLoaded = false;
        // The flag changes only through this callback, so the wait below depends on it being
        // called.
        effect.AddLoadedCallBack(_ => isLoaded = true);
        Host.WaitUntil(() => isLoaded);
        return effect;
    }

    public void Dispose()
    {
        // The host stops before the packages it runs on are removed.
        Host.Dispose();
        packages.Dispose();
    }
}
