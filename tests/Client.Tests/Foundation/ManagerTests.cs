/*
 * Tests the life cycle of the singletons: plain managers driven by the static MgrBase calls, and
 * components that live in the scene below ManagerRoot. Managers derived from Recording write each
 * callback into a list, so a test can compare the order of calls across several of them. Instances
 * are created on first access, and that order decides the order of later calls. Tests that need a
 * scene or the log first create a HeadlessHost, whose Entries collect what was logged.
 */
using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using QUON.NewPool;

namespace Client.Tests.Foundation;

public sealed class ManagerTests
{
    [Fact]
    public void The_newest_manager_comes_first_in_a_frame_and_last_in_a_broadcast()
    {
        using var host = new HeadlessHost();
        var calls = new List<string>();
        // Calls is static per closed generic type, so First and Second each have their own and
        // must both be pointed at the shared list.
        First.Calls = calls;
        Second.Calls = calls;
        // CheckInstance only looks and creates nothing; the access to Instance on the next line
        // makes First the older of the two managers.
        Assert.False(First.CheckInstance());
        Assert.Same(First.Instance, First.instance);
        Second.GetInstance();

        MgrBase.UpdateAll(0.5f);
        Assert.Equal(["Second 0.5", "First 0.5"], calls);

        calls.Clear();
        // Focus is sent to managers that have asked for it through focusEnable, whereas the
        // reconnect broadcast needs no such switch.
        First.Instance.focusEnable = true;
        Second.Instance.focusEnable = true;
        MgrBase.Focus(true);
        MgrBase.ReConnectAll();
        Assert.Equal(["First focus", "Second focus", "First reconnect", "Second reconnect"], calls);
    }

    [Fact]
    public void Update_and_late_update_can_be_switched_on_and_off()
    {
        using var host = new HeadlessHost();
        var calls = new List<string>();
        First.Calls = calls;
        // Updates are already on by default, so this repeats the setting. The single entry below
        // shows that the manager is not registered twice.
        First.Instance.UpdateEnable = true;
        MgrBase.UpdateAll(1);
        Assert.Equal(["First 1"], calls);

        First.Instance.UpdateEnable = false;
        First.Instance.UpdateEnable = false;
        First.Instance.lateUpdateEnable = true;
        First.Instance.lateUpdateEnable = true;
        calls.Clear();
        MgrBase.UpdateAll(1);
        MgrBase.LateUpdate(1);
        // The two entries are the combined result of UpdateAll and LateUpdate. No "First 1" is
        // among them because updates are off.
        Assert.Equal(["First late", "First late"], calls);

        First.Instance.lateUpdateEnable = false;
        MgrBase.LateUpdate(1);
        Assert.Equal(2, calls.Count);
    }

    [Fact]
    public void A_manager_created_during_an_update_waits_for_the_next_frame()
    {
        using var host = new HeadlessHost();
        var calls = new List<string>();
        First.Calls = calls;
        Second.Calls = calls;
        // Second comes into being while the list is being walked, so it must not run until the
        // next frame. There it goes first, as the newest.
        First.Instance.Updating = () => Second.GetInstance();
        MgrBase.UpdateAll(1);
        Assert.Equal(["First 1"], calls);
        // Second takes itself out of the update list during its own update, and First must still
        // get its turn after that.
        Second.Instance.Updating = () => Second.Instance.UpdateEnable = false;
        // Empty entries are skipped.
        MgrBase.s_UpdateMgrList.Insert(0, null!);
        MgrBase.UpdateAll(1);
        Assert.Equal(["First 1", "Second 1", "First 1"], calls);
    }

    [Fact]
    public void Returning_to_login_ends_at_a_manager_that_throws_but_not_at_one_that_creates_another()
    {
        using var host = new HeadlessHost();
        var calls = new List<string>();
        First.Calls = calls;
        Second.Calls = calls;
        // Clearing runs before the call is noted, so the exception leaves no "First clear". It
        // also ends the whole run before Second is reached, and is logged instead of thrown to the
        // caller.
        First.Instance.Clearing = () => throw new InvalidOperationException("full");
        Second.GetInstance();
        MgrBase.ClearAndReturnLogin();
        Assert.Empty(calls);
        LogEntry entry = Assert.Single(host.Entries);
        Assert.Equal((LogKind.Error, true), (entry.Kind, entry.Leveled));
        Assert.Contains("full", entry.Text);

        // All clears come before the first login call. Third keeps its own Calls list, so the
        // expected sequence covers just First and Second.
        First.Instance.Clearing = () => Third.GetInstance();
        MgrBase.ClearAndReturnLogin();
        Assert.Equal(["First clear", "Second clear", "First login", "Second login"], calls);
    }

    [Fact]
    public void A_component_singleton_lives_below_its_root_until_it_is_destroyed()
    {
        using var host = new HeadlessHost();
        Assert.False(Staged.CheckInstance());
        Staged staged = Staged.GetInstance();
        Assert.Same(staged, Staged.instance);
        Assert.Equal(("Staged", "ManagerRoot"), (staged.SceneObject.Name, staged.Transform.Parent!.Name));
        Assert.Equal(["init"], staged.Calls);
        host.Step(0.25f);
        Assert.Equal(["init", "0.25"], staged.Calls);

        staged.Destroy();
        Assert.Equal("clear", staged.Calls[^1]);
        Assert.False(Staged.CheckInstance());
        // Destroy has already removed the old component, so this access creates a replacement with
        // an empty history of its own.
        Assert.NotSame(staged, Staged.instance);
        StageBehaviourSingleMgr.ClearAll();
        // The count stays at init, 0.25 and clear: ClearAll must not clear the destroyed component
        // a second time.
        Assert.Equal(3, staged.Calls.Count);

        Assert.Equal("Pool_Root", RootUtility.poolRootTran.Name);
        Assert.Same(RootUtility.poolRootTran, RootUtility.poolRootTran);
        // Destroying the root takes the components below it along. The next access has to build
        // both a root and a component again.
        EngineObject.DestroyNow(RootUtility.managerRoot.SceneObject);
        Assert.False(Staged.CheckInstance());
        Assert.Equal("ManagerRoot", Staged.instance.Transform.Parent!.Name);
    }

    [Fact]
    public void Clearing_all_component_singletons_goes_on_after_the_pool_manager_has_refused()
    {
        using var host = new HeadlessHost();
        Staged staged = Staged.instance;
        PoolManager.GetInstance();
        // The pool manager's refusal ends up as one log entry, and Staged is cleared all the same.
        StageBehaviourSingleMgr.ClearAll();
        Assert.Equal(["init", "clear"], staged.Calls);
        Assert.Contains("Pool Manager", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void A_component_singleton_may_destroy_others_when_it_is_cleared()
    {
        using var host = new HeadlessHost();
        Staged.GetInstance();
        Single.GetInstance();
        DestroysOthers.GetInstance();
        // DestroysOthers removes two other singletons while ClearAll is still going through them.
        // The empty log shows that this raised no error.
        StageBehaviourSingleMgr.ClearAll();
        Assert.False(Staged.CheckInstance() || Single.CheckInstance());
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void A_plain_singleton_is_made_once_by_many_threads()
    {
        // The barrier holds the four threads until all have arrived, so that they ask for the
        // instance at nearly the same moment. Without it the first thread could finish before the
        // others start.
        using var gate = new Barrier(4);
        var found = new Plain[4];
        Thread[] threads = [.. Enumerable.Range(0, 4).Select(i => new Thread(() =>
        {
            gate.SignalAndWait();
            found[i] = SingletonBase<Plain>.GetInstance();
        }))];
        Array.ForEach(threads, thread => thread.Start());
        Array.ForEach(threads, thread => thread.Join());
        Assert.All(found, each => Assert.Same(found[0], each));
    }

    [Fact]
    public void A_singleton_component_survives_a_change_of_scene_wherever_it_is()
    {
        using var host = new HeadlessHost();
        // Detached from ManagerRoot, the component can no longer survive merely because its parent
        // does.
        Single.instance.Transform.SetParent(null, keepWorld: true);
        host.ChangeScene();
        Assert.True(Single.CheckInstance());
    }

    [Fact]
    public void The_log_says_why_a_manager_can_not_be_created()
    {
        using var host = new HeadlessHost();
        Log.Exception(Record.Exception(Broken.GetInstance)!);
        LogEntry entry = Assert.Single(host.Entries);
        Assert.Contains("no sound", entry.Text);
        // The first stack line must name this source file, where the throwing constructor stands,
        // rather than the code that called it.
        Assert.Contains($"{nameof(ManagerTests)}.cs:", entry.StackTrace.Split('\n')[0]);
    }

    /// <summary>
    /// Each manager passes itself as T, which gives it a separate instance and Calls list, and lets
    /// Note prefix entries with the concrete type's name.
    /// </summary>
    private abstract class Recording<T> : Singleton<T> where T : Recording<T>, new()
    {
        public static List<string> Calls { get; set; } = [];
        public Action? Updating { get; set; }
        public Action? Clearing { get; set; }

        public override void OnUpdate(float deltaTime)
        {
            // The invariant format keeps the decimal point in "0.5" under any system culture. The
            // note is written before Updating runs, so entries keep the order in which managers
            // were called.
            Note(FormattableString.Invariant($"{deltaTime}"));
            Updating?.Invoke();
        }

        public override void OnLateUpdate(float deltaTime) => Note("late");

        public override void OnReConnect() => Note("reconnect");

        public override void Clear()
        {
            Clearing?.Invoke();
            Note("clear");
        }

        internal override void ReturnLogin() => Note("login");

        internal override void OnFocus(bool hasFocus) => Note("focus");

        private static void Note(string call) => Calls.Add($"{typeof(T).Name} {call}");
    }

    private sealed class First : Recording<First>;

    private sealed class Second : Recording<Second>;

    private sealed class Third : Recording<Third>;

    private sealed class Staged : StageBehaviourSingle<Staged>
    {
        /// <summary>
        /// The list belongs to the instance, so a replacement component starts afresh. Its
        /// initializer runs before OnInit, which already adds to it.
        /// </summary>
        public readonly List<string> Calls = [];

        protected override void OnInit() => Calls.Add("init");

        protected override void OnUpdate(float deltaTime) => Calls.Add(FormattableString.Invariant($"{deltaTime}"));

        public override void Clear() => Calls.Add("clear");
    }

    private sealed class DestroysOthers : StageBehaviourSingle<DestroysOthers>
    {
        public override void Clear()
        {
            // Reading instance creates the component if it is missing, so there is an object to
            // destroy whichever order ClearAll follows.
            Staged.instance.Destroy();
            Single.instance.Destroy();
        }
    }

    private sealed class Plain;

    private sealed class Single : StageBehaviourSingle<Single>;

    private sealed class Broken : Singleton<Broken>
    {
        public Broken() => throw new NotSupportedException("no sound");
    }
}
