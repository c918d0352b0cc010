using Engine.Assets;
using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Scene;

public sealed class CloneTests
{
    [Fact]
    public void References_within_the_hierarchy_are_remapped_to_the_clone()
    {
        using var host = new HeadlessHost();
        var root = new SceneObject("root");
        var holder = root.Add<Holder>();
        var child = new SceneObject("child", root.Transform).Add<Recorder>();
        var outside = new SceneObject("outside");
        holder.All.Add(child);
        holder.Record = new Part { Who = child, Outside = outside, Values = [1, 2] };
        holder.Map["filled"] = 1;
        holder.Hidden = 5;
        holder.Done.Bindings = [new SignalBinding(holder, "Count")];
        holder.Done.Add(() => holder.Hidden = 9);
        root.Transform.LocalPosition = new(1, 2, 3);
        root.Layer = 4;

        SceneObject clone = EngineObject.Clone(root);
        var copy = clone.Get<Holder>()!;
        Recorder twin = clone.GetBelow<Recorder>()!;
        Assert.Equal("root(Clone)", clone.Name);
        Assert.Equal(("child", 4), (twin.Name, clone.Layer));
        Assert.NotSame(child, twin);
        Assert.Same(twin, Assert.Single(copy.All));
        Assert.Same(twin, copy.Record!.Who);
        Assert.Same(outside, copy.Record.Outside);
        Assert.NotSame(holder.Record.Values, copy.Record.Values);
        Assert.Equal([1, 2], copy.Record.Values);
        Assert.Equal(["constructor"], copy.Map.Keys);
        Assert.Equal(0, copy.Hidden);
        Assert.Equal(new(1, 2, 3), clone.Transform.Position);
        Assert.Equal("Created Enabled", twin.Taken());

        copy.Done.Invoke();
        Assert.Equal((1, 0), (copy.Counted, holder.Counted));
    }

    [Fact]
    public void A_clone_parented_to_its_original_gets_the_given_world_position()
    {
        using var host = new HeadlessHost();
        var root = new SceneObject("root") { Active = false };
        root.Transform.Position = new(5, 0, 0);
        Transform clone = EngineObject.Clone(root.Transform, new(1, 1, 1), Quaternion.Identity, root.Transform);
        Assert.Equal(0, clone.ChildCount);
        Assert.Equal(new(1, 1, 1), clone.Position);
        Assert.Same(root.Transform, clone.Parent);
    }

    [Fact]
    public void Cloning_a_reference_cycle_throws_and_leaves_no_partial_clone()
    {
        using var host = new HeadlessHost();
        var holder = new SceneObject("root").Add<Holder>();
        holder.Record = new Part();
        holder.Record.Inner = holder.Record;
        Assert.Throws<InsufficientExecutionStackException>(() => EngineObject.Clone(holder));
        Assert.Single(SceneObject.FindAll<Holder>(inactive: true));
        holder.Record.Inner = null;
        Assert.NotNull(EngineObject.Clone(holder).Record);
    }

    [Fact]
    public void Changes_to_a_template_carry_over_to_later_clones()
    {
        using var host = new HeadlessHost();
        SceneObject template = StoredText.Read<SceneObject>("{ \"name\": \"Template\" }")!;
        var recorder = template.Add<Recorder>();
        new SceneObject("below", template.Transform).Add<Recorder>();
        template.Name = "Changed";
        template.Layer = 3;
        template.Active = false;
        host.Step();
        Assert.Equal((true, null, false, ""), (template.IsTemplate, template.SceneName, template.ActiveInTree, recorder.Taken()));
        Assert.Empty(SceneObject.FindAll<Recorder>(inactive: true));

        SceneObject clone = EngineObject.Clone(template);
        Assert.Equal(("Changed(Clone)", 3, false, false, "Start"), (clone.Name, clone.Layer, clone.Active, clone.IsTemplate, clone.SceneName));
        Assert.Equal("", clone.Get<Recorder>()!.Taken());
        clone.Active = true;
        Assert.All(clone.GetAllBelow<Recorder>(), woken => Assert.Equal("Created Enabled", woken.Taken()));
        EngineObject.DestroyNow(template);
        Assert.Equal("", recorder.Taken());
        Assert.Equal(2, SceneObject.FindAll<Recorder>().Length);
    }

    [Fact]
    public void Cloning_a_data_object_copies_its_lists_and_calls_OnLoaded()
    {
        using var host = new HeadlessHost();
        var table = DataObject.Create<Table>();
        table.Rows.Add(3);
        Table copy = EngineObject.Clone(table);
        copy.Rows.Add(4);
        Assert.Equal([3], table.Rows);
        Assert.Equal((1, 1), (table.LoadedTimes, copy.LoadedTimes));
    }

    private sealed class Holder : StageBehaviour
    {
        public List<Recorder> All = [];
        public Part? Record;
        public Dictionary<string, int> Map = new() { ["constructor"] = 0 };
        public Signal Done = new();
        [NotStored] public int Counted;
        internal int Hidden;

        private void Count() => Counted++;
    }

    [Stored]
    private sealed class Part
    {
        public Recorder? Who;
        public SceneObject? Outside;
        public int[] Values = [];
        public Part? Inner;
    }

    private sealed class Table : DataObject
    {
        public List<int> Rows = [];
        [NotStored] public int LoadedTimes;

        protected override void OnLoaded() => LoadedTimes++;
    }
}
