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
        packages.Add("Main/Assets/BrennAssets/Particle/fx.material", """{ "shader": "Stage/Effect" }""");
        Add("fire", loops: true);
        Add("spark", loops: false);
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
            Host.Step(seconds);
            Manager.OnUpdate(seconds);
        }
    }

    /// <summary>An effect whose copy has come.</summary>
    public ParticleInstance Loaded(string name, EParticleType type = EParticleType.Other)
    {
        ParticleInstance effect = Manager.GetParticleInstance(name, type, 0)!;
        bool isLoaded = false;
        effect.AddLoadedCallBack(_ => isLoaded = true);
        Host.WaitUntil(() => isLoaded);
        return effect;
    }

    public void Dispose()
    {
        Host.Dispose();
        packages.Dispose();
    }

    /// <summary>Two emitters, the second one drawn above the first.</summary>
    private void Add(string name, bool loops)
    {
        packages.Add($"Main/Assets/BrennAssets/Particle/{name}.template", $$"""
            { "name": "{{name}}", "components": [
                { "type": "ParticleEmitter", "id": "main", "fields": { "Duration": 1, "Lifetime": 0.5, "Loops": {{(loops ? "true" : "false")}}, "SharedMaterial": "@Assets/BrennAssets/Particle/fx.material" } },
                { "type": "FxSetting", "fields": { "mFxConfList": [{ "particle": "#main", "fxlevel": 3, "maxParticle": 2570 }] } },
                { "type": "QUON.Common.ParticleHelper", "fields": { "renders": ["#main"] } } ],
              "children": [{ "name": "glow", "components": [
                { "type": "ParticleEmitter", "fields": { "Order": 2, "SharedMaterial": "@Assets/BrennAssets/Particle/fx.material" } }] }] }
            """);
    }
}
