using Engine.Application;
using Engine.Hosting;

namespace Client.Tests.Startup;

public sealed class StateMachineTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly List<string> calls = [];
    private readonly FSMStateMachine machine = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void Hooks_and_events_come_in_their_order()
    {
        machine.onBeforeEnterState = Note;
        machine.onEnterState = Note;
        machine.onExitState = Note;
        State first = Add(1), second = Add(2);
        second.onStateEnterOrExitEvent = e => calls.Add($"own {e.GetStateType()} {e.GetStateId()}");

        machine.GotoState(1);
        Assert.Equal(["SSE_BeforeEnter 1", "1 enter", "1 once", "SSE_Enter 1"], Take());
        machine.Update();
        machine.Update();
        Assert.Equal(["1 first update", "1 update", "1 update"], Take());

        machine.GotoState(2);
        Assert.Equal(["SSE_Exit 1", "1 exit", "SSE_BeforeEnter 2", "2 enter", "2 once", "SSE_Enter 2", "1 after"], Take());
        first.SetNextID(-1);
        second.SetNextID(1);
        second.FinishState();
        Assert.Equal(["SSE_Exit 2", "own SSE_Exit 2", "2 exit", "SSE_BeforeEnter 1", "1 enter", "SSE_Enter 1", "2 after", "own SSE_After_Exit 2"], Take());
        first.FinishState();
        Assert.Empty(calls);
        machine.Update();
        Assert.Equal(["1 first update", "1 update"], Take());
    }

    [Fact]
    public void A_state_that_is_left_runs_its_exit_each_time()
    {
        Add(0);
        Add(1);
        machine.GotoState(0);
        machine.GotoState(1);
        Assert.Contains("0 exit", Take());
        machine.GotoState(1);
        machine.GotoState(0);
        Assert.Equal(2, Take().Count(call => call == "1 exit"));
        machine.GotoState(-1);
        machine.GotoState(0);
        machine.GotoState(1);
        Assert.Equal(2, Take().Count(call => call == "0 exit"));
    }

    [Fact]
    public void A_transition_from_an_exit_hook_runs_immediately_and_the_outer_one_continues()
    {
        State first = Add(1);
        Add(2);
        Add(3);
        machine.GotoState(1);
        Take();
        first.Exiting = () =>
        {
            Assert.True(first.IsExiting());
            machine.GotoState(2);
        };
        machine.GotoState(3);
        Assert.Equal(["1 exit", "2 enter", "2 once", "1 after", "3 enter", "3 once", "1 after"], Take());
        Assert.Equal(3, machine.GetCurrentStateID());
    }

    [Fact]
    public void A_hook_that_throws_does_not_leave_the_transition_half_done()
    {
        State first = Add(1);
        Add(2);
        machine.onExitState = _ => throw new InvalidOperationException("listener");
        machine.GotoState(1);
        Take();
        first.Exiting = () => throw new InvalidOperationException("exit");
        Assert.Equal("exit", Assert.Throws<InvalidOperationException>(() => machine.GotoState(2)).Message);
        Assert.Equal(["1 exit", "2 enter", "2 once", "1 after"], Take());
        Assert.Equal((2, false), (machine.GetCurrentStateID(), first.IsExiting()));
        Assert.Equal("InvalidOperationException: listener", Assert.Single(host.Entries, entry => entry.Kind == LogKind.Exception).Text);
    }

    [Fact]
    public void A_missing_state_is_logged_and_removing_a_machine_disposes_its_states()
    {
        FSMStateMachine managed = FSMStateManager.Instance.CreateStateMachine();
        var state = new State(1, calls);
        managed.AddState(state);
        Assert.Throws<ArgumentException>(() => managed.AddState(new State(1, calls)));
        managed.GotoState(1);
        state.SetNextID(4);
        state.FinishState();
        Assert.Equal("StateMachine: Can't find state of 4", Assert.Single(host.Entries, entry => entry.Kind == LogKind.Error).Text);
        managed.GotoState(-1);
        Assert.Single(host.Entries, entry => entry.Kind == LogKind.Error);
        Assert.Null(managed.GetCurrentState());

        managed.GotoState(1);
        Take();
        MgrBase.UpdateAll(0);
        FSMStateManager.Instance.RemoveStateMachine(managed);
        MgrBase.UpdateAll(0);
        Assert.Equal(["1 first update", "1 update", "1 exit", "1 after", "1 dispose"], Take());
    }

    private void Note(FSMStateEvent e) => calls.Add($"{e.GetStateType()} {e.GetStateId()}");

    private State Add(int id)
    {
        var state = new State(id, calls);
        machine.AddState(state);
        return state;
    }

    private string[] Take()
    {
        string[] taken = [.. calls];
        calls.Clear();
        return taken;
    }

    private sealed class State(int id, List<string> calls) : FSMState(id)
    {
        public Action? Exiting { get; set; }

        public override void OnEnter() => Note("enter");

        public override void OnExit()
        {
            Note("exit");
            Exiting?.Invoke();
        }

        public override void OnAfterExit() => Note("after");

        public override void OnUpdate() => Note("update");

        public override void OnEnterOnce() => Note("once");

        public override void OnUpdateOnEnter() => Note("first update");

        public override void OnDispose() => Note("dispose");

        private void Note(string hook) => calls.Add($"{GetID()} {hook}");
    }
}
