using System.Collections;
using BenchmarkDotNet.Attributes;
using Engine.Assets;
using Engine.Hosting;
using Engine.Scene;

namespace Bench;

/// <summary>An idle frame with 10,000 objects, and cloning a template of ten objects.</summary>
[MemoryDiagnoser]
public class SceneBench
{
    private HeadlessHost host = null!;
    private SceneObject original = null!;

    [GlobalSetup]
    public void Fill()
    {
        host = new HeadlessHost();
        for (int i = 0; i < 10_000; i++)
        {
            var o = new SceneObject("o" + i);
            if (i % 5 == 0)
                o.Add<FrameCounter>();
            if (i % 50 == 0)
                o.Add<IdleComponent>().StartRoutine(Waits());
        }

        const string components = """ "components": [{ "type": "Bench.SceneBench+IdleComponent", "fields": { "Friend": "#root" } }, { "type": "Bench.SceneBench+IdleComponent" }] """;
        string children = string.Join(", ", Enumerable.Repeat($"{{{components}}}", 9));
        original = StoredText.Read<SceneObject>($$"""{ "id": "root", {{components}}, "children": [{{children}}] }""")!;
        host.Step(frames: 3);
    }

    [GlobalCleanup]
    public void End() => host.Dispose();

    [Benchmark]
    public void IdleFrame() => host.Step();

    [Benchmark]
    public void ThousandClones()
    {
        for (int i = 0; i < 1000; i++)
            EngineObject.DestroyNow(EngineObject.Clone(original));
    }

    private static IEnumerator Waits()
    {
        while (true)
            yield return Wait.Seconds(1000);
    }

    public sealed class FrameCounter : StageBehaviour
    {
        public int Frames;

        protected override void OnFrame() => Frames++;
    }

    public sealed class IdleComponent : StageBehaviour
    {
        public Transform? Friend;
        public int Number;
        public string Text = "";
        public Vector3 Place;
    }
}
