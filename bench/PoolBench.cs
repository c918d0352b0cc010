/*
 * Measures what it costs to take an object from each kind of pool and give it back, plus the speed
 * of the random number generator. Every loop returns its object before it takes the next, so a
 * pool never has more than one of them out, and the figures show reuse rather than growth. Fill
 * creates the host first and then the pools of scene objects; the component, list and array pools
 * need no setup.
 */
using BenchmarkDotNet.Attributes;
using Engine.Animation;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Maths;
using Engine.Rendering;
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

    private readonly PropertyBlock block = new();
    private readonly QUONRandom random = new(1);
    private HeadlessHost host = null!;
    private SceneObjectPool copies = null!;
    private PoolGroup group = null!;
    private Transform template = null!;
    private SceneObjectPool models = null!;

    [GlobalSetup]
    public void Fill()
    {
        host = new HeadlessHost();
        // Serves both as the source of the copies pool and as the template that Templates spawns
        // from the common group.
        template = new SceneObject("Tree").Transform;
        copies = ObjectPoolManager.instance.CreatePool(template.SceneObject)!;
        group = PoolManager.instance.common;
        models = ObjectPoolManager.instance.CreatePool(MakeModel())!;
    }

    [GlobalCleanup]
    public void End() => host.Dispose();

    [Benchmark]
    public void SceneObjects()
    {
        for (int i = 0; i < Times; i++)
            copies.ReturnObjectToPool(copies.NextAvailableObject()!);
    }

    /// <summary>Models of 40 bones and 6 skins, whose owner has played, moved and coloured them.</summary>
    [Benchmark]
    public void Models()
    {
        for (int i = 0; i < Times; i++)
        {
            SceneObject model = models.NextAvailableObject()!;
            // Position, speed and colour change in every round, so each model goes back in a state
            // that differs from its template.
            model.Transform.LocalPosition = new(i, 0, 0);
            model.Get<Animator>()!.Speed = 2;
            DrawnSkin skin = model.GetBelow<DrawnSkin>()!;
            // Reads the skin's current values first, so that writing the block back changes the
            // colour only.
            skin.ReadBlock(block);
            block.Set("_Color", new Color(i, 0, 0));
            skin.WriteBlock(block);
            models.ReturnObjectToPool(model);
        }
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
            // Release takes the variable by reference, which is why it is a nullable local and not
            // an inline argument.
            int[]? array = ArrayPool<int>.Claim(100);
            ArrayPool<int>.Release(ref array);
        }
    }

    [Benchmark]
    public uint MillionRandomNumbers()
    {
        // The sum may wrap around, which does no harm: it is returned only so that the calls are
        // not optimized away.
        uint sum = 0;
        for (int i = 0; i < 1_000_000; i++)
            sum += random.Next();
        return sum;
    }

    private static SceneObject MakeModel()
    {
        var model = new SceneObject("Model") { Active = false };
        model.Add<Animator>();
        Transform bone = model.Transform;
        // Builds five chains of eight bones. Every eighth bone hangs on the model and the others
        // on the bone before, so bone8 starts a new chain and bone9 is its child.
        for (int i = 0; i < 40; i++)
            bone = new SceneObject("bone" + i, i % 8 == 0 ? model.Transform : bone).Transform;
        for (int i = 0; i < 6; i++)
            new SceneObject("skin" + i, model.Transform).Add<DrawnSkin>();
        return model;
    }

    /// <summary>
    /// Adds nothing to its base class, so Components measures the pool and not the work of a
    /// component.
    /// </summary>
    public sealed class Rented : StageBehaviour;
}
