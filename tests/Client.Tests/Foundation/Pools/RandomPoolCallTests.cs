using Engine.Hosting;
using Engine.Scene;
using QUON.Common;

namespace Client.Tests.Foundation.Pools;

/// <summary>Pools whose templates change while clones are out, and whose clones' hooks throw, call back in and change the template themselves.</summary>
public sealed class RandomPoolCallTests
{
    private const int Calls = 400, MaxDepth = 3;

    private static RandomPoolCallTests? current;

    private readonly SceneObject[] templates = new SceneObject[4];
    private readonly Dictionary<string, SceneObject> wanted = [];
    private readonly List<(SceneObjectPool Pool, SceneObject Clone)> rented = [];
    private Random random = new();
    private int depth, changes;
    private bool isQuiet;

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Each_clone_has_one_owner_and_the_latest_template(int seed)
    {
        random = new Random(seed);
        using var host = new HeadlessHost();
        current = this;
        for (int i = 0; i < templates.Length; i++)
        {
            templates[i] = new SceneObject("template " + i) { Active = false };
            templates[i].Add<Hooks>();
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
        foreach (string name in wanted.Keys)
        {
            SceneObjectPool pool = ObjectPoolManager.instance.CreatePool(wanted[name], name)!;
            Assert.True(pool.IsUsing());
            for (int i = 0; i < 20; i++)
                Rent(pool);
        }

        Assert.DoesNotContain(host.Entries, entry => !entry.Text.Contains("on purpose"));
    }

    private void Act()
    {
        string name = "pool " + random.Next(2);
        switch (random.Next(8))
        {
            case 0:
                changes++;
                wanted[name] = templates[random.Next(templates.Length)];
                ObjectPoolManager.instance.CreatePool(wanted[name], name);
                break;
            case < 5:
                if (wanted.TryGetValue(name, out SceneObject? template))
                    Rent(ObjectPoolManager.instance.CreatePool(template, name)!);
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
        // A clone that is being handed out stays with its new owner when its hooks change the template.
        SceneObject template = wanted[pool.PoolName];
        int before = changes;
        SceneObject? clone = pool.NextAvailableObject();
        Assert.NotNull(clone);
        Assert.True(clone.Active);
        if (changes == before)
            Assert.Equal(template.Name + "(Clone)", clone.Name);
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

    private sealed class Hooks : StageBehaviour, IRecyclable
    {
        public void Recycled() => current!.React();

        protected override void OnCreated() => current!.React();

        protected override void OnEnabled() => current!.React();

        protected override void OnDisabled() => current!.React();
    }
}
