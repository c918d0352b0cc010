/*
 * Times one engine subsystem per benchmark, each in a new headless host that a global setup fills
 * with just the objects it needs. Animation, particles, audio and triggers are measured by
 * stepping that host, while Cast and ReadTemplate call the engine directly. The trigger benchmarks
 * are the exception in the setup: they start with an empty scene, and MoveTriggers creates its
 * objects on the first call. End clears up after each case.
 */
using BenchmarkDotNet.Attributes;
using Engine.Animation;
using Engine.Assets;
using Engine.Audio;
using Engine.Hosting;
using Engine.Maths;
using Engine.Particles;
using Engine.Physics;
using Engine.Scene;

namespace Bench;

/// <summary>Raycasts, animation, particles, audio mixing and template parsing in a busy scene.</summary>
[MemoryDiagnoser]
public class MotionBench
{
    private HeadlessHost host = null!;
    private readonly List<Transform> triggers = [];
    private string template = "";

    [GlobalSetup(Target = nameof(Cast))]
    public void FillShapes()
    {
        host = new HeadlessHost();
        for (int i = 0; i < 1000; i++)
        {
            var o = new SceneObject("shape");
            // Fills a grid of 10 * 10 * 10 with a spacing of 3. Shape 457, for example, stands at
            // (21, 15, 12) and has kind 457 % 3 = 1.
            o.Transform.Position = new(i % 10 * 3, i / 10 % 10 * 3, i / 100 * 3);
            o.Add<Shape3D>().Kind = (ShapeKind)(i % 3);
        }
    }

    [GlobalSetup(Targets = [nameof(MoveFewTriggers), nameof(MoveManyTriggers)])]
    public void Begin() => host = new HeadlessHost();

    [GlobalSetup(Target = nameof(Animate))]
    public void FillAnimators()
    {
        host = new HeadlessHost();
        var tracks = new BoneTrack[50];
        // The rotation starts and ends at identity, so the looping clip does not jump when it
        // starts over. The track finds its bone by the hash of the name, which must match the
        // names given to the objects below.
        for (int i = 0; i < tracks.Length; i++)
            tracks[i] = new(NameHash.Of($"bone{i}"), null,
                new([0, 0.5f, 1], [Quaternion.Identity, Rotations.FromEuler(new(0, i, 0)), Quaternion.Identity], Quaternion.Slerp), null);
        var controller = new AnimationController([new("run", new MotionClip("run", 1, loops: true, tracks), 1)], NameHash.Of("run"));
        for (int i = 0; i < 200; i++)
        {
            var hero = new SceneObject("hero");
            Transform bone = hero.Transform;
            // Builds ten chains of five bones. Every fifth bone hangs on the hero itself and the
            // others on the bone before, so bone7 is a child of bone6 and bone10 starts a new
            // chain.
            for (int b = 0; b < tracks.Length; b++)
                bone = new SceneObject($"bone{b}", b % 5 == 0 ? hero.Transform : bone).Transform;
            hero.Add<Animator>().Controller = controller;
        }
    }

    [GlobalSetup(Target = nameof(Particles))]
    public void FillParticles()
    {
        host = new HeadlessHost();
        for (int i = 0; i < 100; i++)
            new SceneObject("effect").Add<ParticleEmitter>().Rate = 20;
        // Runs ten seconds in steps of 0.1, so that the emitters have filled up before the
        // measurement begins.
        host.Step(0.1f, 100);
    }

    [GlobalSetup(Target = nameof(MixAudio))]
    public void FillSounds()
    {
        host = new HeadlessHost();
        // The clip lasts one second, as long as the frame that MixAudio steps. Looping keeps all
        // 64 sounds playing however often that runs.
        SoundClip clip = SoundClip.Create("noise", 44100, 2, 44100, false);
        for (int i = 0; i < 64; i++)
        {
            AudioEmitter emitter = new SceneObject("sound").Add<AudioEmitter>();
            (emitter.Clip, emitter.Loop) = (clip, true);
            emitter.SceneObject.Add<LowPassFilter>().Cutoff = 5000;
            emitter.Play();
        }

        host.Step();
    }

    [GlobalSetup(Target = nameof(ReadTemplate))]
    public void FillTemplate()
    {
        host = new HeadlessHost();
        const string part = """
            { "name": "part", "active": true, "layer": "UI", "tag": "", "position": [1, 2, 3], "rotation": [0, 90, 0], "scale": [1, 1, 1],
              "components": [{ "type": "AudioEmitter", "enabled": true, "fields": { "Volume": 0.5, "Pitch": 1, "Loop": true, "PlayOnActivation": false } }] }
            """;
        template = $$"""{ "children": [{{string.Join(", ", Enumerable.Repeat(part, 100))}}] }""";
    }

    [GlobalCleanup]
    public void End()
    {
        // The transforms belong to the host that is disposed next. Left in the list, they would
        // also count as existing triggers in MoveTriggers.
        triggers.Clear();
        host.Dispose();
    }

    /// <summary>One raycast among 1,000 shapes.</summary>
    [Benchmark(OperationsPerInvoke = 1000)]
    public int Cast()
    {
        // The rays start left of the grid and fan out over its height and depth. Returning the
        // hits keeps the casts from being optimized away.
        int hits = 0;
        for (int i = 0; i < 1000; i++)
            hits += Space3D.Cast(new(-10, i * 0.03f, i * 0.02f), new(1, 0.1f, 0.2f), 100, LayerSet.All, out _) ? 1 : 0;
        return hits;
    }

    /// <summary>A frame in which 20 triggers move that all overlap: 190 pairs.</summary>
    [Benchmark]
    public void MoveFewTriggers() => MoveTriggers(20);

    /// <summary>The same with 200 triggers: 19,900 pairs.</summary>
    [Benchmark]
    public void MoveManyTriggers() => MoveTriggers(200);

    /// <summary>A frame of 200 animators with 50 bones each.</summary>
    [Benchmark]
    public void Animate() => host.Step();

    /// <summary>A frame of 100 emitters with 100 particles each.</summary>
    [Benchmark]
    public void Particles() => host.Step();

    /// <summary>Mixes one second of 64 resampled and filtered sounds.</summary>
    [Benchmark]
    public void MixAudio() => host.Step(1);

    /// <summary>Parses a template of 100 objects with 12 values each.</summary>
    [Benchmark]
    public void ReadTemplate() => EngineObject.DestroyNow(StoredText.Read<SceneObject>(template));

    private void MoveTriggers(int count)
    {
        // Only the first call creates triggers; later ones find the list full. They all start at
        // the same position, so each overlaps every other: 20 * 19 / 2 = 190 pairs.
        while (triggers.Count < count)
        {
            Shape3D shape = new SceneObject("coin").Add<Shape3D>();
            shape.IsTrigger = true;
            triggers.Add(shape.Transform);
        }

        // All move by the same step, so they keep overlapping while the engine still sees each one
        // as moved.
        foreach (Transform trigger in triggers)
            trigger.Position += new Vector3(0, 0.01f, 0);
        host.Step();
    }
}
