using System.Diagnostics;
using BenchmarkDotNet.Attributes;
using Client.Tests.Actors;
using QUON.Common;
using QUON.Resource;

namespace Bench;

/// <summary>Characters of 20 bones and five parts, and light entities, through the real packages and managers. Nothing is drawn.</summary>
[MemoryDiagnoser]
public class CharacterBench
{
    private const int Animated = 100;
    private const int Burst = 500;
    private const int LightModels = 5000;

    private readonly ActorResData look = Actors.Look;
    private readonly List<CharacterInstance> characters = [];
    private readonly List<SimpleEntity> entities = [];
    private readonly List<(int Frames, double WorstMs, double WorstWithoutGcMs)> runs = [];
    private InstalledClient client = null!;

    /// <summary>Loads one character and one entity, so that their templates stay loaded during the benchmarks.</summary>
    [GlobalSetup]
    public void Start()
    {
        client = new InstalledClient(ActorContent.Files());
        Actors.DriveManagers();
        CharacterInstance character = ActorManager.Instance.GetCharacterInstance(look)!;
        SimpleEntity entity = SimpleEntity.Create("knight", Vector3.Zero);
        client.WaitUntil(() => character.loadSuccessed && entity.IsReady());
    }

    [GlobalSetup(Target = nameof(AnimateCharacters))]
    public void StartRunning()
    {
        Start();
        RequestCharacters(Animated);
        client.WaitUntil(() => characters[^1].loadSuccessed);
        foreach (CharacterInstance character in characters)
            character.PlayAnim("run");
    }

    [GlobalCleanup]
    public void End()
    {
        if (runs.Count > 0)
        {
            double worstMs = runs.Select(run => run.WorstMs).Order().ElementAt(runs.Count / 2);
            double withoutGcMs = runs.Select(run => run.WorstWithoutGcMs).Order().ElementAt(runs.Count / 2);
            Console.WriteLine($"// Served in {runs[^1].Frames} frames; median worst frame {worstMs:0.00} ms, without GC pauses {withoutGcMs:0.00} ms");
        }

        client.Dispose();
    }

    /// <summary>One frame of 100 running characters.</summary>
    [Benchmark]
    public void AnimateCharacters() => client.Host.Step();

    /// <summary>500 characters requested at once with empty pools, from the request to their removal.</summary>
    [Benchmark]
    public void BuildCharacters()
    {
        Serve(() => RequestCharacters(Burst), () => characters[^1].loadSuccessed);
        foreach (CharacterInstance character in characters)
            ActorManager.Instance.RemoveInstance(character);
        characters.Clear();
        ActorBoneRes.GetInstance().ClearUseless(look.ActorBone);
        foreach (string key in Actors.Parts)
            ActorMeshRes.GetInstance().ClearUseless(key);
        client.Host.Step();
    }

    /// <summary>5,000 light entities whose models have to be instantiated.</summary>
    [Benchmark]
    public void ServeNewLightModels()
    {
        Serve(RequestEntities, () => entities[0].IsReady());
        SimpleEntity.DestroyByList(entities, isDestroy: true);
    }

    /// <summary>5,000 light entities whose models come from the pool.</summary>
    [Benchmark]
    public void ServePooledLightModels()
    {
        Serve(RequestEntities, () => entities[0].IsReady());
        SimpleEntity.DestroyByList(entities);
    }

    private void RequestCharacters(int count)
    {
        for (int i = 0; i < count; i++)
            characters.Add(ActorManager.Instance.GetCharacterInstance(look)!);
    }

    private void RequestEntities()
    {
        for (int i = 0; i < LightModels; i++)
            entities.Add(SimpleEntity.Create("knight", Vector3.Zero));
    }

    /// <summary>Steps frames until the requests are served and records the worst frame. Issuing them counts towards the first frame.</summary>
    private void Serve(Action request, Func<bool> isServed)
    {
        long start = Stopwatch.GetTimestamp();
        TimeSpan paused = GC.GetTotalPauseDuration();
        request();
        int frames = 0;
        double worstMs = 0;
        double withoutGcMs = 0;
        for (; !isServed(); frames++)
        {
            client.Host.Step();
            TimeSpan elapsed = Stopwatch.GetElapsedTime(start);
            worstMs = Math.Max(worstMs, elapsed.TotalMilliseconds);
            withoutGcMs = Math.Max(withoutGcMs, (elapsed - (GC.GetTotalPauseDuration() - paused)).TotalMilliseconds);
            paused = GC.GetTotalPauseDuration();
            start = Stopwatch.GetTimestamp();
        }

        runs.Add((frames, worstMs, withoutGcMs));
    }
}
