using Engine.Assets;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using static Client.Tests.Rendering.Features.FeatureScene;

namespace Client.Tests.Rendering.Features;

public sealed class RandomFeatureTests : IDisposable
{
    private const int Rounds = 6, CallsPerRound = 60;

    private static readonly string[] features =
    [
        Entry<QuonCustomShadowRenderFeature>(ShadowCacheTests.Fields.Replace("\"World\"", "\"World\", \"Portrait\"")),
        Entry<RoleShadowFeature>(CharacterShadowTests.Fields),
        Entry<FasterRenderFeature>(""" "LightDirection": [-1, 1, 0, 0], "shadowColor": [0, 0, 0, 0.5] """),
        Entry<OutlineRenderFeature>(""" "settings": { "outlineMaterial": "@outline.material", "outlineLayerMask": ["Avatar"] } """),
        Entry<FogRenderFeature>(ScreenEffectTests.FogFields),
        Entry<BlurBackgroundRenderFeature>(ScreenEffectTests.BlurFields),
        Entry<AfterTransparentRender>(""" "settings": { "layer": ["Cinema"], "applyBlur": true } """),
    ];

    private readonly FeatureScene scene = new();
    private readonly List<EngineObject> things = [];
    private readonly List<(Bundle Bundle, Pipeline Pipeline)> pipelines = [];
    private readonly Camera portrait = new SceneObject("Portrait").Add<Camera>();

    public RandomFeatureTests()
    {
        (portrait.Enabled, portrait.PipelineIndex, portrait.Target) = (false, scene.Camera.PipelineIndex, new(32, 24, depthBits: 24));
        portrait.Transform.Position = new(5, 6, -9);
    }

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void No_feature_leaves_a_trace_after_any_calls(int seed)
    {
        var random = new Random(seed);
        Color32[] empty = scene.Draw(), full = DrawAll();
        Assert.NotEqual(empty, full);
        for (int round = 0; round < Rounds; round++)
        {
            for (int i = random.Next(CallsPerRound); i > 0; i--)
                Call(random);
            AssertPipelineLeavesNothing();
            Clear();
            Assert.Equal(empty, scene.Draw());
            Assert.Equal(full, DrawAll());
            Assert.Empty(scene.Host.Entries);
        }
    }

    public void Dispose() => scene.Dispose();

    /// <summary>Draws all features with everything that they need, and removes it again.</summary>
    private Color32[] DrawAll()
    {
        things.Add(Character().SceneObject);
        things.Add(Pillar(-3, 1).SceneObject);
        things.Add(scene.AddShadowCache().SceneObject);
        Load(features);
        scene.Draw();
        Color32[] picture = scene.Draw();
        Clear();
        return picture;
    }

    /// <summary>Loads another pipeline over those in use, and compares the images before it was loaded and after it was unloaded.</summary>
    private void AssertPipelineLeavesNothing()
    {
        scene.Draw();
        Color32[] before = scene.Draw();
        Load(features);
        scene.Draw();
        pipelines[^1].Bundle.Unload();
        pipelines.RemoveAt(pipelines.Count - 1);
        scene.Draw();
        Assert.Equal(before, scene.Draw());
    }

    private void Load(params string[] entries)
    {
        Pipeline pipeline = scene.Load(entries);
        pipelines.Add((scene.Bundle!, pipeline));
    }

    private void Clear()
    {
        things.ForEach(EngineObject.DestroyNow);
        things.Clear();
        pipelines.ForEach(pipeline => pipeline.Bundle.Unload());
        pipelines.Clear();
    }

    private void Call(Random random)
    {
        switch (random.Next(16))
        {
            case 0: things.Add(Character().SceneObject); break;
            case 1: things.Add(scene.AddShadowCache().SceneObject); break;
            case 2:
                DrawnMesh effect = Add("Quad", new(2, 1, 0), Vector3.One, "Cinema", "Stage/Distortion");
                effect.SharedMaterial!.Set("_Speed", 0);
                things.Add(effect.SceneObject);
                break;
            case 3: things.Add(scene.Camera.SceneObject.Add<BlitFrameBufferToTexture>()); break;
            case 4: things.Add(scene.Camera.SceneObject.Add<CustomDepthTexture>()); break;
            case 5 when things.Count > 0:
                int index = random.Next(things.Count);
                EngineObject.DestroyNow(things[index]);
                things.RemoveAt(index);
                break;
            case 6 when things.Count > 0 && things[random.Next(things.Count)] is SceneObject thing: thing.Active = !thing.Active; break;
            case 7 or 8 when pipelines.Count < 3: Load([.. features.Where(_ => random.Next(2) == 0)]); break;
            case 9 when pipelines.Count > 0:
                var pipeline = pipelines[random.Next(pipelines.Count)];
                pipelines.Remove(pipeline);
                pipeline.Bundle.Unload();
                break;
            case 10 or 11 when pipelines.Count > 0 && pipelines[random.Next(pipelines.Count)].Pipeline.Features is [_, ..] loaded:
                loaded[random.Next(loaded.Count)].Enabled = random.Next(3) > 0;
                break;
            case 12 when BlurBackgroundRenderFeature.Instance is { } blur:
                blur.SetScreenShot(random.Next(3) == 0 ? null : portrait.Target);
                blur.EnableCapture = true;
                break;
            case 13: portrait.Render(); break;
            default: scene.Host.Step(); break;
        }
    }
}
