using Engine.Hosting;
using Engine.Scene;
using Engine.Tweening;
using Engine.Ui;
using QUON.Common;

namespace Client.Tests.Foundation.Pools;

public sealed class ScenePoolTests
{
    [Fact]
    public void A_component_is_rented_inactive_and_returned_under_the_root_of_its_type()
    {
        using var host = new HeadlessHost();
        ComponentPool pool = ComponentPool.Instance;
        int created = Rented.Created;
        Rented first = pool.GetStageBehaviour<Rented>()!;
        Assert.Equal(("Rented", false, null), (first.Name, first.SceneObject.Active, first.Transform.Parent));
        Transform root = SceneObject.Find("Rented_Pool")!.Transform;
        Assert.Equal(("Pool_Root", "Rented_t", false), (root.Parent!.Name, root.Child(0).Name, root.Child(0).SceneObject.Active));

        first.SceneObject.Active = true;
        first.Transform.LocalPosition = first.Transform.LocalAngles = first.Transform.LocalScale = new Vector3(2, 3, 4);
        Rented second = pool.GetStageBehaviour<Rented>()!;
        pool.AddToCache(first);
        pool.AddToCache(second);
        Assert.Equal((root, Vector3.Zero, Vector3.Zero, Vector3.One),
            (first.Transform.Parent, first.Transform.LocalPosition, first.Transform.LocalAngles, first.Transform.LocalScale));
        Assert.False(first.SceneObject.Active);

        EngineObject.DestroyNow(first.SceneObject);
        int life = second.SceneObject.Life;
        Assert.Same(second, pool.GetStageBehaviour<Rented>());
        Assert.NotEqual(life, second.SceneObject.Life);
        Assert.Equal(created + 1, Rented.Created);

        var stranger = new SceneObject("stranger").Add<NeverRented>();
        pool.AddToCache(stranger);
        pool.AddToCache(null);
        Assert.True(stranger.SceneObject.Active);

        pool.Clear();
        Assert.True(root == null);
        Assert.NotNull(pool.GetStageBehaviour<Rented>());
    }

    [Fact]
    public void Surplus_components_are_culled_in_batches_oldest_first()
    {
        using var host = new HeadlessHost();
        ComponentPool pool = ComponentPool.Instance;
        var rented = Enumerable.Range(0, 46).Select(_ => pool.GetStageBehaviour<Rented>()!).ToList();
        rented.ForEach(pool.AddToCache);
        pool.OnUpdate(0);
        Assert.Equal(46, rented.Count(one => one != null));
        host.Step(0.011f);
        pool.OnUpdate(0);
        Assert.All(rented, (one, i) => Assert.Equal(i >= 5, one != null));
        host.Step(0.01f);
        pool.OnUpdate(0);
        pool.OnUpdate(0);
        Assert.Equal(40, rented.Count(one => one != null));
    }

    [Fact]
    public void The_most_recently_returned_clone_is_rented_first()
    {
        using var host = new HeadlessHost();
        var template = new SceneObject("Tree");
        SceneObjectPool pool = ObjectPoolManager.instance.CreatePool(template)!;
        var made = new List<SceneObject>();
        pool.InitCallBack = made.Add;
        SceneObject a = pool.NextAvailableObject()!, b = pool.NextAvailableObject()!;
        Assert.Equal([a, b], made);
        Assert.True(a.Active);
        Assert.False(pool.IsUsing());

        pool.ReturnObjectToPool(a);
        pool.ReturnObjectToPool(b);
        Assert.Equal(("Pool_Root", false, true), (a.Transform.Parent!.Name, a.Active, pool.IsUsing()));
        Assert.Same(b, pool.GetFromCache());

        Assert.Same(pool, ObjectPoolManager.instance.CreatePool(template, cullAbove: 5, initCount: 5));
        Assert.Equal(1, pool.cacheCount);

        ObjectPoolManager.instance.DestroyPool(pool);
        Assert.True(a == null);
        Assert.True(pool.IsUsing());
        Assert.Null(ObjectPoolManager.instance.CreatePool(null, "none"));
        Assert.Equal("SceneObjectPool.CreatePool ERROR !!  template == null,  poolName: none", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void Surplus_preallocated_clones_are_culled()
    {
        using var host = new HeadlessHost();
        SceneObjectPool pool = ObjectPoolManager.instance.CreatePool(new SceneObject("Tree"), initCount: 12)!;
        Assert.Equal((12, true), (pool.cacheCount, pool.cullingActive));
        host.Step(0.005f);
        Assert.Equal(12, pool.cacheCount);
        host.Step(0.01f);
        Assert.Equal((10, false), (pool.cacheCount, pool.cullingActive));
    }

    [Fact]
    public void Renting_and_returning_allocates_nothing()
    {
        using var host = new HeadlessHost();
        SceneObjectPool copies = ObjectPoolManager.instance.CreatePool(new SceneObject("Tree"))!;
        Assert.Equal(0, Allocations.Of(() => copies.ReturnObjectToPool(copies.NextAvailableObject()!), times: 1000));

        // Let the component start first: until then, each activation would queue another start call and allocate.
        Rented first = ComponentPool.Instance.GetStageBehaviour<Rented>()!;
        first.SceneObject.Active = true;
        host.Step();
        ComponentPool.Instance.AddToCache(first);
        long bytes = Allocations.Of(() =>
        {
            Rented rented = ComponentPool.Instance.GetStageBehaviour<Rented>()!;
            rented.SceneObject.Active = true;
            ComponentPool.Instance.AddToCache(rented);
        }, times: 1000);
        Assert.Equal(0, bytes);
    }

    [Fact]
    public void A_pool_skips_idle_clones_that_were_destroyed_elsewhere()
    {
        using var host = new HeadlessHost();
        SceneObjectPool pool = ObjectPoolManager.instance.CreatePool(new SceneObject("Shot"))!;
        SceneObject shot = pool.NextAvailableObject()!;
        pool.ReturnObjectToPool(shot);
        EngineObject.DestroyNow(shot);
        Assert.True(pool.NextAvailableObject()!.Active);
    }

    [Fact]
    public void What_a_script_has_made_at_its_first_use_serves_later_owners()
    {
        using var host = new HeadlessHost();
        var template = new SceneObject("row") { Active = false };
        template.Add<Label>();
        template.Add<Button>();
        template.Add<Row>();
        SceneObjectPool pool = ObjectPoolManager.instance.CreatePool(template)!;
        SceneObject? first = null;
        for (int owner = 1; owner <= 3; owner++)
        {
            SceneObject rented = pool.NextAvailableObject()!;
            Assert.Same(first ??= rented, rented);
            // The owner listens before the script does.
            var choose = () => { };
            rented.Get<Button>()!.Clicked.Add(choose);
            host.Step();
            Row row = rented.Get<Row>()!;
            row.Show("owner " + owner);
            rented.Get<Button>()!.Clicked.Invoke();
            rented.Get<Button>()!.Clicked.Remove(choose);
            Assert.Equal((owner, "owner " + owner), (row.Clicks, rented.Get<Label>()!.Text));
            pool.ReturnObjectToPool(rented);
        }

        Assert.Empty(host.Entries);
    }

    /// <summary>A damage number that is hit again, returned in the middle of its punch, and shown at once for the next hit.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_object_that_is_returned_during_a_tween_has_its_scale_back(bool isPunch)
    {
        using var host = new HeadlessHost();
        SceneObjectPool pool = ObjectPoolManager.instance.CreatePool(new SceneObject("damage"))!;
        SceneObject damage = pool.NextAvailableObject()!;
        int ends = 0;
        for (int hit = 0; hit < 3; hit++)
        {
            Tween tween = isPunch
                ? Tween.PunchScale(damage.Transform, Vector3.One, 1, 4, 1)
                : Tween.Scale(damage.Transform, new Vector3(3), 1);
            tween.OnEnd(() => ends++);
            host.Step(0.1f);
            Assert.NotEqual(Vector3.One, damage.Transform.LocalScale);
            pool.ReturnObjectToPool(damage);
            Assert.Same(damage, pool.NextAvailableObject());
            host.Step(0.1f);
            Assert.Equal(Vector3.One, damage.Transform.LocalScale);
        }

        host.Step(1, frames: 3);
        Assert.Equal(0, ends);
    }

    private sealed class Rented : StageBehaviour
    {
        public static int Created { get; private set; }

        protected override void OnCreated() => Created++;
    }

    private sealed class NeverRented : StageBehaviour;

    private sealed class Row : StageBehaviour
    {
        private SceneObject? mark;
        private Label? text;

        public int Clicks { get; private set; }

        public void Show(string name)
        {
            // Once, like most scripts.
            if (mark == null)
                (mark, text) = (new SceneObject("mark", Transform), SceneObject.Get<Label>());
            mark.Active = true;
            text!.Text = name;
        }

        protected override void OnStarted() => SceneObject.Get<Button>()!.Clicked.Add(() => Clicks++);
    }
}
