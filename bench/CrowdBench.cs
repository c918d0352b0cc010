using System.Text;
using BenchmarkDotNet.Attributes;
using Content.Figure;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;
using varn;

namespace Bench;

/// <summary>Baked models and pooled effects, from built packages. The model is small, so that a software GPU doesn't hide the client's own cost.</summary>
[MemoryDiagnoser]
public class CrowdBench
{
    private const int Models = 2000;
    private const int BlockWrites = 10_000;
    private const int EffectCycles = 1000;
    private const float ClipFrame = 1f / 30;

    private readonly List<AnimationInstancing> players = [];
    private readonly HashSet<SceneObject> effectCopies = [];
    private InstalledClient client = null!;
    private Camera camera = null!;

    [GlobalSetup(Targets = [nameof(AnimateBakedModels), nameof(WritePropertyBlocks)])]
    public void StartHidden()
    {
        StartDrawn();
        camera.Enabled = false;
    }

    [GlobalSetup(Target = nameof(DrawBakedModels))]
    public void StartDrawn()
    {
        Install(drawing: true);
        client.Host.Resize(64, 64);
        camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.Position = new(25, 20, -80);
        AssetRequest request = AssetsManager.LoadAssetAsync("soldier", ResourceType.ModelTemplate)!;
        client.WaitUntil(() => request.isDone);
        for (int i = 0; i < Models; i++)
        {
            SceneObject model = EngineObject.Clone(request.GetAsset<SceneObject>()!, new(i % 50, i / 50, 0), Quaternion.Identity);
            players.Add(model.Get<AnimationInstancing>()!);
            players[i].Play("run", (float)i / Models);
        }
    }

    [GlobalSetup(Target = nameof(PlayAndReturnEffect))]
    public void StartEffects()
    {
        Install(drawing: false);
        ParticleInstance effect = ParticleManager.Instance.GetParticleInstance("spark", EParticleType.Entity, 0)!;
        client.WaitUntil(() => effect.rootTran.ChildCount > 0);
        ParticleManager.Instance.AddCache(effect);
    }

    [GlobalCleanup]
    public void End()
    {
        int visible = players.Count(player => player.SceneObject.GetBelow<Renderer>()!.IsVisible);
        Console.WriteLine($"// {visible} models drawn in {client.Host.DrawCalls} draw calls; {effectCopies.Count} copies of the effect");
        client.Dispose();
    }

    /// <summary>A frame in which all 2,000 models change their clip frame, without a camera.</summary>
    [Benchmark(Baseline = true)]
    public void AnimateBakedModels() => client.Host.Step(ClipFrame);

    /// <summary>A frame in which all 2,000 models are animated and drawn. The model has two meshes with one material each.</summary>
    [Benchmark]
    public void DrawBakedModels() => client.Host.Step(ClipFrame);

    /// <summary>10,000 times: read a renderer's block, set a value, write it back.</summary>
    [Benchmark]
    public void WritePropertyBlocks()
    {
        for (int i = 0; i < BlockWrites / 2; i++)
            players[i % Models].SetDissolveValue((float)i / BlockWrites);
    }

    /// <summary>1,000 times: rent an effect, play it and return it. Then one frame.</summary>
    [Benchmark]
    public void PlayAndReturnEffect()
    {
        for (int i = 0; i < EffectCycles; i++)
        {
            ParticleInstance effect = ParticleManager.Instance.GetParticleInstance("spark", EParticleType.Entity, 0)!;
            effect.Play();
            effectCopies.Add(effect.rootTran.Child(0).SceneObject);
            ParticleManager.Instance.AddCache(effect);
        }

        client.Host.Step();
    }

    private void Install(bool drawing)
    {
        const string assets = "Main/Assets/BrennAssets/";
        (string Path, string Text)[] texts =
        [
            ("Main/bundles.json", """[{ "path": "", "builtIn": true }]"""),
            (assets + "ModelTemplate/soldier.model", """{ "kind": "baked", "source": "@figure.glb", "meshes": ["Head", "Staff"] }"""),
            (assets + "Particle/spark.template", """
                { "components": [{ "type": "ParticleEmitter" }], "children": [{ "components": [{ "type": "DrawnTrail" }] }] }
                """),
        ];
        client = new([("Main/Assets/Models/figure.glb", FigureFile.Make()), .. texts.Select(file => (file.Path, Encoding.UTF8.GetBytes(file.Text)))], drawing);
    }
}
