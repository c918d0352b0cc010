using Engine.Application;
using Engine.Assets;
using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Scene;

public sealed class HookTests
{
    [Fact]
    public void Lifecycle_hooks_run_once_and_in_order()
    {
        using var host = new HeadlessHost();
        var o = new SceneObject("o") { Active = false };
        var recorder = o.Add<Recorder>();
        Assert.Equal("", recorder.Taken());

        o.Active = true;
        Assert.Equal("Created Enabled", recorder.Taken());
        host.Step();
        Assert.Equal("Started Frame Late", recorder.Taken());
        recorder.Enabled = false;
        recorder.Enabled = true;
        host.Step();
        Assert.Equal("Disabled Enabled Frame Late", recorder.Taken());

        EngineObject.Destroy(o);
        Assert.True(o == null && recorder == null && !EngineObject.IsAlive(recorder));
        Assert.NotNull(recorder!.Calls);
        host.Step();
        Assert.Equal("Frame Late Disabled Destroyed", recorder.Taken());
        var error = Assert.Throws<DestroyedException>(() => recorder.Transform);
        Assert.Contains("Recorder", error.Message);
        Assert.Contains("\"o\"", error.Message);
    }

    [Fact]
    public void An_exception_in_a_hook_does_not_stop_other_components()
    {
        using var host = new HeadlessHost();
        new SceneObject("a").Add<FailsInFrame>();
        var after = new SceneObject("b").Add<Recorder>();
        after.Calls.Clear();
        host.Step(frames: 2);
        Assert.Equal("Started Frame Late Frame Late", after.Taken());
        Assert.Equal(2, host.Entries.Count);
        Assert.All(host.Entries, entry => Assert.Equal((LogKind.Exception, "InvalidOperationException: frame"), (entry.Kind, entry.Text)));
        Assert.Contains("OnFrame ()", host.Entries[0].StackTrace);

        var o = new SceneObject("c");
        Assert.Throws<InvalidOperationException>(o.Add<FailsInCreated>);
        Assert.NotNull(o.Get<FailsInCreated>());
    }

    [Fact]
    public void A_component_that_waits_for_its_removal_is_not_switched_on_again()
    {
        using var host = new HeadlessHost();
        var o = new SceneObject("o");
        var recorder = o.Add<Recorder>();
        EngineObject.Destroy(recorder);
        o.Active = false;
        o.Active = true;
        host.Step();
        Assert.Equal("Created Enabled Disabled Destroyed", recorder.Taken());
    }

    [Fact]
    public void A_child_reparented_by_a_destroy_hook_survives()
    {
        using var host = new HeadlessHost();
        var parent = new SceneObject("parent");
        var child = new SceneObject("child", parent.Transform);
        var saved = child.Add<Recorder>();
        parent.Add<SavesChildren>();
        saved.Calls.Clear();
        EngineObject.DestroyNow(parent);
        Assert.Equal("Disabled Enabled", saved.Taken());
        Assert.True(child != null && child.Transform.Parent is null);
    }

    [Fact]
    public void Destroy_hooks_run_once_despite_reentrant_destroys()
    {
        using var host = new HeadlessHost();
        var root = new SceneObject("root");
        var first = new SceneObject("first", root.Transform);
        var recorder = first.Add<Recorder>();
        LastHooks own = root.Add<LastHooks>(), beside = root.Add<LastHooks>(), below = new SceneObject("second", root.Transform).Add<LastHooks>();
        recorder.Calls.Clear();
        own.Disabled = () => EngineObject.DestroyNow(own);
        own.Destroyed = () => EngineObject.DestroyNow(beside);
        SceneObject? late = null;
        below.Destroyed = () =>
        {
            late = new SceneObject("late", first.Transform);
            root.Transform.ReleaseChildren();
            EngineObject.DestroyNow(root);
        };
        EngineObject.DestroyNow(root);
        Assert.Equal((1, 1, 1), (own.Ends, beside.Ends, below.Ends));
        Assert.Equal("Disabled Destroyed", recorder.Taken());
        Assert.True(late is not null && late == null);
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void Hooks_may_modify_a_hierarchy_during_its_activation()
    {
        using var host = new HeadlessHost();
        var root = new SceneObject("root") { Active = false };
        var hook = root.Add<FirstHook>();
        Recorder[] below = [.. new[] { "destroyed", "moved", "switched off", "untouched" }
            .Select(name => new SceneObject(name, root.Transform).Add<Recorder>())];
        Recorder? added = null;
        hook.First = () =>
        {
            added = root.Add<Recorder>();
            EngineObject.DestroyNow(below[0].SceneObject);
            below[1].Transform.SetParent(null, keepWorld: false);
            below[2].SceneObject.Active = false;
        };
        root.Active = true;
        Assert.Equal(["", "Created Enabled", "", "Created Enabled"], below.Select(recorder => recorder.Taken()));
        Assert.Equal("Created Enabled", added!.Taken());
        below[2].SceneObject.Active = true;
        Assert.Equal("Created Enabled", below[2].Taken());
    }

    [Fact]
    public void Shutdown_destroys_all_objects_including_those_created_meanwhile()
    {
        var host = new HeadlessHost();
        var manager = new SceneObject("manager").Add<LastHooks>();
        manager.SceneObject.KeepAcrossScenes();
        var recorder = new SceneObject("o").Add<Recorder>();
        // A manager may save what is in the scene.
        bool isSaved = false;
        manager.Destroyed = () => isSaved = recorder != null;
        new SceneObject("again").Add<ComesAgain>();
        recorder.Calls.Clear();
        host.Dispose();
        Assert.True(isSaved);
        Assert.Equal("Quitting Disabled Destroyed", recorder.Taken());
        Assert.Throws<InvalidOperationException>(() => new SceneObject("too late"));
        Assert.Equal(1, ComesAgain.Last!.Round);
        Assert.True(ComesAgain.Last == null);
    }

    [Fact]
    public void Delayed_destroy_removes_only_the_component_and_transforms_are_refused()
    {
        using var host = new HeadlessHost();
        var o = new SceneObject("o");
        var first = o.Add<Recorder>();
        var second = o.Add<Recorder>();
        EngineObject.Destroy(first, 1);
        host.Step(0.5f);
        Assert.True(first != null);
        host.Step(0.6f);
        Assert.True(first == null && o != null);
        Assert.Same(second, o.Get<Recorder>());
        EngineObject.Destroy(o.Transform);
        host.Step();
        Assert.True(o.Transform != null);
    }

    [Fact]
    public void A_component_created_in_a_frame_hook_starts_in_the_next_frame()
    {
        using var host = new HeadlessHost();
        var maker = new SceneObject("maker").Add<MakesInFrame>();
        host.Step();
        Assert.Equal("Created Enabled", maker.Made!.Taken());
        host.Step();
        Assert.Equal("Started Frame Late", maker.Made.Taken());
    }

    [Fact]
    public void An_older_object_entering_mid_frame_neither_skips_nor_repeats_a_hook()
    {
        using var host = new HeadlessHost();
        SceneObject template = StoredText.Read<SceneObject>("{}")!;
        var old = template.Add<Recorder>();
        var first = new SceneObject("first").Add<BringsIn>();
        var second = new SceneObject("second").Add<Recorder>();
        first.Newcomer = template.Transform;
        host.Step(frames: 2);
        Assert.Equal(2, first.Frames);
        Assert.Equal("Created Enabled Started Frame Late Frame Late", second.Taken());
        Assert.Equal("Created Enabled Started Frame Late", old.Taken());
    }

    private sealed class BringsIn : StageBehaviour
    {
        [NotStored] public Transform? Newcomer;
        [NotStored] public int Frames;

        protected override void OnFrame()
        {
            Frames++;
            Newcomer!.SetParent(Transform, keepWorld: false);
        }
    }

    private sealed class FailsInFrame : StageBehaviour
    {
        protected override void OnFrame() => throw new InvalidOperationException("frame");
    }

    private sealed class FailsInCreated : StageBehaviour
    {
        protected override void OnCreated() => throw new InvalidOperationException("created");
    }

    private sealed class SavesChildren : StageBehaviour
    {
        protected override void OnDestroyed() => Transform.ReleaseChildren();
    }

    private sealed class LastHooks : StageBehaviour
    {
        [NotStored] public Action? Disabled, Destroyed;
        public int Ends;

        protected override void OnDisabled() => Disabled?.Invoke();

        protected override void OnDestroyed()
        {
            Ends++;
            Destroyed?.Invoke();
        }
    }

    private sealed class FirstHook : StageBehaviour
    {
        [NotStored] public Action? First;

        protected override void OnCreated() => First?.Invoke();
    }

    private sealed class ComesAgain : StageBehaviour
    {
        public static ComesAgain? Last;
        public int Round;

        protected override void OnDestroyed()
        {
            if (Round > 0)
                return;
            Last = new SceneObject("again").Add<ComesAgain>();
            Last.Round = Round + 1;
        }
    }

    private sealed class MakesInFrame : StageBehaviour
    {
        public Recorder? Made;

        protected override void OnFrame() => Made ??= new SceneObject("made").Add<Recorder>();
    }
}
