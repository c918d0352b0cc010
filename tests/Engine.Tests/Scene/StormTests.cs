using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Scene;

/// <summary>Fuzzes the lifecycle with hooks that modify the scene at random: no hook may run twice, too late or in the wrong state.</summary>
public sealed class StormTests
{
    private readonly List<SceneObject> objects = [];
    private Random random = new();
    private int depth;

    [Theory]
    [InlineData(0.1)]
    [InlineData(0.5)]
    public void Hooks_keep_their_order_under_random_scene_changes(double unrest)
    {
        for (int seed = 0; seed < 100; seed++)
        {
            random = new(seed);
            objects.Clear();
            using var host = new HeadlessHost();
            for (int i = 0; i < 100; i++)
            {
                Change(unrest);
                if (i % 5 == 0)
                    host.Step();
                foreach (Restless one in SceneObject.FindAll<Restless>(inactive: true))
                    Assert.Equal(one.SceneObject.ActiveInTree && one.Enabled, one.History is [.., 'E' or 'S']);
            }

            host.Dispose();
            Assert.Empty(host.Entries);
        }
    }

    private void Change(double unrest)
    {
        objects.RemoveAll(static o => o == null);
        SceneObject Any() => objects[random.Next(objects.Count)];
        if (objects.Count < 5)
        {
            objects.Add(new SceneObject("new", objects.Count > 0 ? Any().Transform : null));
            objects[^1].Add<Restless>().Hook = () =>
            {
                if (depth > 2 || random.NextDouble() > unrest)
                    return;
                depth++;
                Change(unrest);
                depth--;
            };
            return;
        }

        SceneObject o = Any(), other = Any();
        Restless? restless = o.Get<Restless>();
        switch (random.Next(7))
        {
            case 0:
                EngineObject.Destroy(o);
                break;
            case 1:
                EngineObject.DestroyNow(o);
                break;
            case 2:
                EngineObject.DestroyNow(restless);
                break;
            case 3 when restless != null:
                restless.Enabled = !restless.Enabled;
                break;
            case 4 when !other.GetAllBelow<Transform>(inactive: true).Contains(o.Transform)
                && !o.GetAllBelow<Transform>(inactive: true).Contains(other.Transform):
                o.Transform.SetParent(other.Transform, keepWorld: false);
                break;
            case 5:
                o.Transform.SetParent(null, keepWorld: true);
                break;
            default:
                o.Active = !o.Active;
                break;
        }
    }

    private sealed class Restless : StageBehaviour
    {
        [NotStored] public Action? Hook;
        [NotStored] public string History = "";

        protected override void OnCreated() => Note('C', "");
        protected override void OnEnabled() => Note('E', "CD");
        protected override void OnStarted() => Note('S', "E");
        protected override void OnDisabled() => Note('D', "ES");
        protected override void OnDestroyed() => Note('X', "CD");

        private void Note(char hook, string after)
        {
            Assert.True(History.Length == 0 ? after.Length == 0 : after.Contains(History[^1]), $"{hook} after {History}");
            Assert.False(hook is 'C' or 'S' or 'X' && History.Contains(hook));
            Assert.Same(SceneObject, Transform.SceneObject);
            History += hook;
            Hook?.Invoke();
        }
    }
}
