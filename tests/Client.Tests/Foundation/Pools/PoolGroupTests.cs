using System.Runtime.CompilerServices;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;
using QUON.NewPool;

namespace Client.Tests.Foundation.Pools;

public sealed class PoolGroupTests
{
    [Fact]
    public void Groups_are_found_by_name()
    {
        using var host = new HeadlessHost();
        PoolManager manager = PoolManager.instance;
        Assert.Same(manager.common, manager.common);
        Assert.Equal(1, manager.Count);
        Assert.NotSame(manager.common, manager.Create("CommonPoolGroup"));
        Assert.Equal("A PoolGroup with the name 'a' not found. \nPools=[CommonPoolGroup]", Assert.Throws<KeyNotFoundException>(() => manager["a"]).Message);
        Assert.True(manager.RemoveGroup("CommonPoolGroup"));
        Assert.False(manager.RemoveGroup("CommonPoolGroup"));
        Assert.Equal("Pool Manager Should Clear All Objects", Assert.Throws<InvalidOperationException>(manager.Clear).Message);
        Assert.Equal(
            ["PoolManager.Add(PoolGroup group), 已经存在groupName=CommonPoolGroup的PoolGroup",
             "PoolManager: Unable to destroy 'CommonPoolGroup'. Not in PoolManager"],
            host.Entries.Select(entry => entry.Text));
    }

    [Fact]
    public void Template_clones_are_spawned_despawned_and_reused()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        var template = new SceneObject("Tree");
        template.Add<Placed>();
        var elsewhere = new SceneObject("elsewhere").Transform;

        Transform first = group.Spawn(template.Transform, new Vector3(1, 2, 3), Quaternion.Identity)!;
        Assert.Equal(("TreePool", new Vector3(1, 2, 3)), (first.Parent!.Name, first.Position));
        Transform second = group.Spawn("Tree", elsewhere)!;
        Assert.Equal((elsewhere, Vector3.Zero), (second.Parent, second.Position));
        Assert.Equal(first.SceneObject.Life, first.SceneObject.Get<Placed>()!.LifeWhenEnabled);

        group.Despawn(first);
        Assert.False(first.SceneObject.Active);
        group.Despawn(first);
        group.Despawn(elsewhere);
        Assert.Equal(
            ["SpawnPool CommonPoolGroup: Tree(Clone) has already been despawned. You cannot despawn something more than once!",
             "SpawnPool CommonPoolGroup: elsewhere not found in SpawnPool"],
            host.Entries.Select(entry => entry.Text));

        int lastLife = first.SceneObject.Life;
        Assert.Same(first, group.Spawn(template.Transform, Vector3.One, Quaternion.Identity));
        Assert.NotEqual(lastLife, first.SceneObject.Get<Placed>()!.Life);
        Assert.Equal((Vector3.One, Vector3.Zero), (first.Position, second.Position));
        group.DespawnAll();
        Assert.False(second.SceneObject.Active);

        // Spawning by name keeps using the first template of that name.
        var namesake = new SceneObject("Tree");
        Assert.NotNull(group.Spawn(namesake.Transform));
        Assert.Same(second, group.Spawn("Tree", new SceneObject("closed") { Active = false }.Transform));
        Assert.NotEqual(second.SceneObject.Life, second.SceneObject.Get<Placed>()!.LifeWhenEnabled);

        Transform root = group.GetPool(template)!.parent!;
        PoolManager.instance.RemoveGroup("CommonPoolGroup");
        Assert.True(root == null && template == null && first == null);
    }

    [Fact]
    public void Each_template_spawn_has_arguments_of_its_own()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        Transform template = new SceneObject("Tree").Add<Placed>().Transform;
        Transform first = group.Spawn(template, Vector3.One, Quaternion.Identity)!;
        object[] kept = first.SceneObject.Get<Placed>()!.Arguments;
        group.Despawn(first);
        group.Spawn(template, Vector3.UnitX, Quaternion.Identity);
        Assert.Equal(Vector3.One, kept[0]);
    }

    [Fact]
    public void A_full_pool_returns_null_or_reuses_the_oldest_instance()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        var template = new SceneObject("Tree").Transform;
        var pool = new TemplatePool { template = template, limitInstances = true, limitAmount = 2 };
        group.CreatePool(pool);
        Transform a = group.Spawn(template)!, b = group.Spawn(template)!;
        Assert.Null(group.Spawn(template));
        pool.limitFIFO = true;
        Assert.Equal([a, b, a], new[] { group.Spawn(template), group.Spawn(template), group.Spawn(template) });
        group.DespawnAll();
        Assert.Equal("[[ObjectPool]Engine.Scene.Transform: spawned=0, despawned=2, totalCount=2]", pool.ToString());
        Assert.Null(new ObjectPool<Item> { limitInstances = true, limitFIFO = true, limitAmount = 0 }.SpawnInstance(null));
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void Idle_instances_are_destroyed_after_a_delay()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        var items = Enumerable.Range(0, 12).Select(i => group.Spawn<Item>(i)!).ToList();
        Assert.All(items, (item, i) => Assert.Equal(i, item.Argument));
        items.ForEach(group.Despawn);
        host.Step(1.9f);
        Assert.DoesNotContain(items, item => item.IsGone);
        host.Step(0.2f);
        Assert.All(items, (item, i) => Assert.Equal(i < 5, item.IsGone));
        host.Step();
        Assert.All(items, (item, i) => Assert.Equal(i < 7, item.IsGone));

        Assert.Same(items[7], group.Spawn<Item>("again"));
        Assert.Equal(("again", true), (items[7].Argument, items[7].IsActive));
        group.GetPool<Item>()!.nameInstance(items[7]);
        Assert.Equal("item006", items[7].PName);
        group.ClearAllDespawn<Item>();
        Assert.Equal([items[7]], items.Where(item => !item.IsGone));
    }

    [Fact]
    public void Components_are_pooled_by_type()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        group.CreatePool(new NewComponentPool<Placed> { keepAcrossScenes = true });
        Placed placed = group.Spawn<Placed>(Vector3.One, Quaternion.Identity)!;
        string typeName = typeof(Placed).FullName!;
        Assert.Equal((true, $"Component_templete_{typeName}Pool", Vector3.One),
            (placed.SceneObject.Active, placed.Transform.Parent!.Name, placed.Transform.Position));
        group.GetPool<Placed>()!.nameInstance(placed);
        Assert.Equal($"Component_templete_{typeName}001", placed.Name);
    }

    [Fact]
    public void What_a_pool_adds_to_its_new_instances_is_there_for_later_owners()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        group.CreatePool(new CarriedPool());
        for (int owner = 0; owner < 2; owner++)
        {
            Placed placed = group.Spawn<Placed>(Vector3.One, Quaternion.Identity)!;
            Assert.Equal(1, placed.Transform.ChildCount);
            group.Despawn(placed);
        }
    }

    [Fact]
    public void Data_objects_are_pooled_by_type()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        group.CreatePool(new DataObjectPool<Data>());
        Data data = group.Spawn<Data>()!;
        group.Despawn(data);
        Assert.Same(data, group.Spawn<Data>());
    }

    [Fact]
    public void Rows_that_were_returned_to_the_pool_may_go_with_their_panel()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        var template = new SceneObject("Row").Transform;
        for (int opened = 0; opened < 3; opened++)
        {
            Transform panel = new SceneObject("Panel").Transform;
            Transform[] rows = [group.Spawn(template, panel)!, group.Spawn(template, panel)!];
            Assert.All(rows, row => Assert.True(row.SceneObject.ActiveInTree));
            Array.ForEach(rows, group.Despawn);
            EngineObject.Destroy(panel.SceneObject);
            host.Step();
        }

        Assert.Empty(host.Entries);
    }

    [Fact]
    public void A_closed_screen_whose_templates_were_unloaded_does_not_stay_in_memory()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        Transform flying = null!;
        WeakReference screen = OpenAndClose();
        MakeAnotherPool();
        // It has outlived its template, and its pool still takes it back.
        group.Despawn(flying);
        MakeAnotherPool();
        GC.Collect();
        Assert.Equal((false, true), (screen.IsAlive, flying == null));
        Assert.Empty(host.Entries);

        void MakeAnotherPool() => group.CreatePool(new TemplatePool { template = new SceneObject("Tree").Transform });

        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference OpenAndClose()
        {
            SceneObject template = new("Shot"), opened = new("Screen");
            group.Spawn(template.Transform, opened.Transform);
            flying = group.Spawn(template.Transform)!;
            EngineObject.Destroy(opened);
            EngineObject.Destroy(template);
            host.Step();
            return new WeakReference(opened);
        }
    }

    [Fact]
    public void Clones_that_went_with_their_scene_are_replaced_in_the_next_one()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        var template = new SceneObject("Shot");
        template.KeepAcrossScenes();
        group.CreatePool(new TemplatePool { template = template.Transform, limitInstances = true, limitAmount = 2 });
        group.Despawn(group.Spawn(template.Transform)!);
        group.Spawn(template.Transform);
        group.Spawn(template.Transform);
        host.ChangeScene();
        group.DespawnAll();
        Assert.True(group.Spawn(template.Transform)!.SceneObject.ActiveInTree && group.Spawn(template.Transform) != null);
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void Spawning_and_despawning_by_type_allocates_nothing()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        Assert.Equal(0, Allocations.Of(() => group.Despawn(group.Spawn<Item>()!), times: 1000));
    }

    private sealed class Placed : StageBehaviour
    {
        public object[] Arguments { get; private set; } = [];

        /// <summary>The object's life for which the arguments were meant.</summary>
        public int Life { get; private set; }

        public int LifeWhenEnabled { get; private set; }

        protected override void OnEnabled() => LifeWhenEnabled = SceneObject.Life;

        private void SetArg(object[] args)
        {
            (Arguments, Life) = (args, SceneObject.Life);
            (Transform.Position, Transform.Rotation) = ((Vector3)args[0], (Quaternion)args[1]);
        }
    }

    private sealed class CarriedPool : NewComponentPool<Placed>
    {
        protected override Placed Instantiate(object?[]? args)
        {
            Placed placed = base.Instantiate(args);
            _ = new SceneObject("carrier", placed.Transform);
            return placed;
        }
    }

    private sealed class Data : DataObject;

    private sealed class Item : IPoolItem
    {
        public string PName { get; set; } = "item";
        public object? Argument { get; private set; }
        public bool IsActive { get; private set; }
        public bool IsGone { get; private set; }

        public void PDestruct() => IsGone = true;
        public void PSetActive(bool value) => IsActive = value;
        public void PSetArg(object?[]? args) => Argument = args is { Length: > 0 } ? args[0] : null;
    }

    [Fact]
    public void Spawning_a_template_of_a_new_scene_logs_nothing_about_the_old_ones()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        var tree = new SceneObject("Tree");
        group.Spawn(tree.Transform);
        EngineObject.DestroyNow(tree);
        Assert.NotNull(group.Spawn(new SceneObject("Bush").Transform));

        host.ChangeScene();
        var rock = new SceneObject("Rock");
        group.Spawn(rock.Transform);
        // It would log each pool without a template that it passes.
        Assert.NotNull(group.GetPool(rock));
        Assert.Empty(host.Entries.Select(entry => entry.Text));
    }

    [Fact]
    public void A_clone_from_a_closed_panel_has_the_template_s_scale_for_its_next_owner()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        Transform template = new SceneObject("Icon").Transform, panel = new SceneObject("Panel").Transform;
        Transform icon = group.Spawn(template, panel)!;
        panel.LocalScale = Vector3.Zero;
        group.Despawn(icon);
        Assert.Equal(Vector3.One, group.Spawn(template)!.LocalScale);
    }

    [Fact]
    public void A_clone_in_a_panel_that_opens_has_the_template_s_scale()
    {
        using var host = new HeadlessHost();
        Transform template = new SceneObject("Icon").Transform, panel = new SceneObject("Panel").Transform;
        panel.LocalScale = Vector3.Zero;
        Transform icon = PoolManager.instance.common.Spawn(template, panel)!;
        panel.LocalScale = Vector3.One;
        Assert.Equal(Vector3.One, icon.LocalScale);
    }

    [Fact]
    public void A_reused_row_lies_in_its_list_as_a_new_one()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        var list = new SceneObject("List").Add<Canvas>();
        list.Camera = new SceneObject("Camera").Add<Camera>();
        Transform template = new SceneObject("Row").Add<UiRectangle>().Transform, row = group.Spawn(template, list.Transform)!;
        Assert.Equal(Vector3.Zero, row.LocalPosition);
        group.Spawn(template, list.Transform);
        group.Despawn(row);
        Assert.Same(row, group.Spawn(template, list.Transform));
        Assert.Equal(1, row.ChildIndex);
        group.Despawn(row, null);
        group.Spawn(template, list.Transform);
        Assert.Equal((Vector3.Zero, Vector3.One), (row.LocalPosition, row.LocalScale));
    }

    [Fact]
    public void Clones_may_be_returned_when_the_player_quits()
    {
        var host = new HeadlessHost();
        PoolManager.instance.common.Spawn(new SceneObject("Card").Add<Returned>().Transform);
        host.Dispose();
        Assert.Empty(host.Entries.Select(entry => entry.Text));
    }

    [Fact]
    public void Culling_a_pooled_item_may_create_a_group()
    {
        using var host = new HeadlessHost();
        PoolGroup group = PoolManager.instance.common;
        Culled[] items = [.. Enumerable.Range(0, 12).Select(_ => group.Spawn<Culled>()!)];
        Array.ForEach(items, group.Despawn);
        host.Step(3);
        Assert.Empty(host.Entries.Select(entry => entry.Text));
        Assert.NotNull(PoolManager.instance["late"]);
    }

    private sealed class Returned : StageBehaviour
    {
        protected override void OnDestroyed() => PoolManager.instance.common.Despawn(Transform);
    }

    /// <summary>Creates a group when it is destroyed.</summary>
    private sealed class Culled : IPoolItem
    {
        public string PName { get; set; } = "item";

        public void PDestruct()
        {
            if (PoolManager.instance.Count == 1)
                PoolManager.instance.Create("late");
        }

        public void PSetActive(bool value) { }

        public void PSetArg(object?[]? args) { }
    }
}
