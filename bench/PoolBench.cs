using BenchmarkDotNet.Attributes;
using Engine.Hosting;
using Engine.Scene;
using QUON.Common;
using QUON.GameUtil.Random;
using QUON.NewPool;
using QUON.Util;

namespace Bench;

/// <summary>10,000 rent-and-return cycles for each kind of pool, and a million random numbers.</summary>
[MemoryDiagnoser]
public class PoolBench
{
    private const int Times = 10_000;

    private readonly QUONRandom random = new(1);
    private HeadlessHost host = null!;
    private SceneObjectPool copies = null!;
    private PoolGroup group = null!;
    private Transform template = null!;

    [GlobalSetup]
    public void Fill()
    {
        host = new HeadlessHost();
        template = new SceneObject("Tree").Transform;
        copies = ObjectPoolManager.instance.CreatePool(template.SceneObject)!;
        group = PoolManager.instance.common;
    }

    [GlobalCleanup]
    public void End() => host.Dispose();

    [Benchmark]
    public void SceneObjects()
    {
        for (int i = 0; i < Times; i++)
            copies.ReturnObjectToPool(copies.NextAvailableObject()!);
    }

    [Benchmark]
    public void Components()
    {
        for (int i = 0; i < Times; i++)
            ComponentPool.Instance.AddToCache(ComponentPool.Instance.GetStageBehaviour<Rented>());
    }

    [Benchmark]
    public void Templates()
    {
        for (int i = 0; i < Times; i++)
            group.Despawn(group.Spawn(template)!);
    }

    [Benchmark]
    public void Lists()
    {
        for (int i = 0; i < Times; i++)
            ListPool<int>.Release(ListPool<int>.Claim(100));
    }

    [Benchmark]
    public void Arrays()
    {
        for (int i = 0; i < Times; i++)
        {
            int[]? array = ArrayPool<int>.Claim(100);
            ArrayPool<int>.Release(ref array);
        }
    }

    [Benchmark]
    public uint MillionRandomNumbers()
    {
        uint sum = 0;
        for (int i = 0; i < 1_000_000; i++)
            sum += random.Next();
        return sum;
    }

    public sealed class Rented : StageBehaviour;
}
