using Engine.Hosting;
using Engine.Scene;
using QUON.Common;

namespace Client.Tests.Foundation.Pools;

/// <summary>Pools whose clones' hooks throw and call back in.</summary>
public sealed class RandomPoolCallTests
{
    private const int Calls = 400, MaxDepth = 3;

    private static RandomPoolCallTests? current;

    private readonly List<SceneObjectPool> pools = [];
    private readonly List<(SceneObjectPool Pool, SceneObject Clone)> rented = [];
    private Random random = new();
    private int depth;
    private bool isQuiet;

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Each_clone_has_one_owner(int seed)
    {
        random = new Random(seed);
        using var host = new HeadlessHost();
        current = this;
        for (int i = 0; i < 2; i++)
        {
            var template = new SceneObject("template " + i) { Active = false };
            template.Add<Hooks>();
            pools.Add(ObjectPoolManager.instance.CreatePool(template)!);
        }

        for (int i = 0; i < Calls; i++)
        {
            Act();
            if (random.Next(4) == 0)
                host.Step();
        }

        isQuiet = true;
        while (rented.Count > 0)
            Return();
        foreach (SceneObjectPool pool in pools)
        {
            Assert.True(pool.IsUsing());
            for (int i = 0; i < 20; i++)
                Rent(pool);
        }

        Assert.DoesNotContain(host.Entries, entry => !entry.Text.Contains("on purpose"));
    }

    private void Act()
    {
        switch (random.Next(8))
        {
            case < 5:
                Rent(pools[random.Next(pools.Count)]);
                break;
            case 5 when rented.Count > 0:
                EngineObject.Destroy(rented[^1].Clone);
                (SceneObjectPool pool, SceneObject clone) = rented[^1];
                rented.RemoveAt(rented.Count - 1);
                pool.ReturnObjectToPool(clone);
                break;
            default:
                if (rented.Count > 0)
                    Return();
                break;
        }
    }

    private void Rent(SceneObjectPool pool)
    {
        SceneObject? clone = pool.NextAvailableObject();
        Assert.NotNull(clone);
        Assert.True(clone.Active);
        Assert.DoesNotContain(rented, other => ReferenceEquals(other.Clone, clone));
        rented.Add((pool, clone));
    }

    private void Return()
    {
        int index = random.Next(rented.Count);
        (SceneObjectPool pool, SceneObject clone) = rented[index];
        rented.RemoveAt(index);
        pool.ReturnObjectToPool(clone);
    }

    private void React()
    {
        if (isQuiet || depth == MaxDepth)
            return;
        if (random.Next(3) == 0)
        {
            depth++;
            Act();
            depth--;
        }

        if (random.Next(4) == 0)
            throw new InvalidOperationException("on purpose");
    }

    private sealed class Hooks : StageBehaviour
    {
        protected override void OnCreated() => current!.React();

        protected override void OnEnabled() => current!.React();

        protected override void OnDisabled() => current!.React();
    }
}
