using Engine.Hosting;
using Engine.Scene;
using QUON.Common;

namespace Client.Tests.Foundation;

public sealed class OperationTests
{
    [Fact]
    public void An_operation_updates_once_per_frame_and_raises_Completed()
    {
        using var host = new HeadlessHost();
        var calls = new List<string>();
        var operation = new Steps("a", calls, count: 2);
        operation.Completed += done => calls.Add($"end {done.Progress} {done.IsFinish}");
        Assert.Same(operation, operation.AutoStart());
        Assert.Equal((EOperationStatus.Processing, "start a"), (operation.Status, string.Join(' ', calls)));
        Task task = operation.Task;

        host.Step();
        Assert.False(task.IsCompleted);
        host.Step(frames: 3);
        Assert.Equal(["start a", "a", "a", "end 1 True"], calls);
        Assert.True(task.IsCompletedSuccessfully && new Steps("b", calls, 0) { Done = true }.Task.IsCompletedSuccessfully);
        operation.Completed += _ => calls.Add("late");
        Assert.Equal("late", calls[^1]);
    }

    [Fact]
    public void Several_starts_in_the_first_frame_make_one_agent()
    {
        using var host = new HeadlessHost();
        var calls = new List<string>();
        new Steps("a", calls, 9).AutoStart();
        new Steps("b", calls, 9).AutoStart();
        host.Step();
        Assert.Equal(["start a", "start b", "a", "b"], calls);
        OperationSystemAgent agent = Assert.Single(SceneObject.FindAll<OperationSystemAgent>());
        Assert.Same(agent, OperationSystem.Agent);
        Assert.Same(agent, AsyncOperationBase.OperationSystemAgent);

        EngineObject.DestroyNow(agent.SceneObject);
        new Steps("c", calls, 9).AutoStart();
        calls.Clear();
        host.Step(frames: 2);
        Assert.Equal(["c", "c"], calls);
    }

    [Fact]
    public void Greater_priorities_go_first()
    {
        using var host = new HeadlessHost();
        var calls = new List<string>();
        new Steps("low", calls, 9).AutoStart();
        new Steps("high", calls, 9) { Priority = 5 }.AutoStart();
        new Steps("highest", calls, 9) { Priority = uint.MaxValue }.AutoStart();
        calls.Clear();
        host.Step();
        Assert.Equal(["highest", "high", "low"], calls);
    }

    [Fact]
    public void Operations_are_aborted_by_tag()
    {
        using var host = new HeadlessHost();
        var calls = new List<string>();
        Steps[] operations = [new("a", calls, 9), new("b", calls, 9), new("c", calls, 9)];
        operations[0].AutoStart("x");
        host.Step();
        operations[1].AutoStart("x");
        operations[2].AutoStart("");
        operations[1].Completed += _ => calls.Add("end");
        calls.Clear();
        OperationSystem.ClearOperation("x");
        Assert.Equal(["abort b", "abort a"], calls);
        Assert.Equal(["user abort", "user abort", ""], operations.Select(each => each.Error));
        Assert.Equal("Async operaiton Steps has been abort !", host.Entries[0].Text);
        host.Step(frames: 2);
        Assert.Equal(["abort b", "abort a", "end", "c", "c"], calls);

        OperationSystem.ClearOperation(null);
        Assert.Equal(EOperationStatus.Failed, operations[2].Status);
    }

    [Fact]
    public void Nothing_is_updated_without_a_time_budget()
    {
        using var host = new HeadlessHost();
        var calls = new List<string>();
        new Steps("forgotten", calls, 1).AutoStart();
        host.Step();
        OperationSystem.DestroyAll();
        var operation = new Steps("a", calls, 1);
        operation.AutoStart();
        OperationSystem.MaxTimeSlice = 0;
        host.Step(frames: 2);
        Assert.True(OperationSystem.IsBusy);
        Assert.False(operation.IsDone);
        OperationSystem.MaxTimeSlice = long.MaxValue;
        host.Step();
        Assert.True(operation.IsDone);
    }

    [Fact]
    public void A_synchronous_wait_fails_after_a_thousand_updates()
    {
        using var host = new HeadlessHost();
        var calls = new List<string>();
        var patient = new Steps("a", calls, 1000) { WaitsSynchronously = true };
        patient.WaitForAsyncComplete();
        Assert.Equal(EOperationStatus.Succeed, patient.Status);

        var endless = new Steps("b", calls, 1001) { WaitsSynchronously = true };
        endless.WaitForAsyncComplete();
        Assert.Equal((EOperationStatus.Failed, "Operation Steps failed to wait for async complete !"), (endless.Status, endless.Error));
        Assert.Equal(endless.Error, Assert.Single(host.Entries).Text);

        Assert.Equal("TestExampleOperation", Assert.Throws<NotImplementedException>(new TestExampleOperation().WaitForAsyncComplete).Message);
    }

    [Fact]
    public void A_coroutine_waits_for_an_operation()
    {
        using var host = new HeadlessHost();
        AsyncOperationBase example = new TestExampleOperation().AutoStart();
        Routine routine = AsyncOperationBase.OperationSystemAgent.StartRoutine(example)!;
        host.Step(2, frames: 2);
        Assert.True(routine.IsRunning);
        host.Step(2, frames: 2);
        Assert.False(routine.IsRunning);
        Assert.Equal("TestExampleOperation::InternalOnUpdate,6", host.Entries[^1].Text);
    }

    private sealed class Steps(string name, List<string> calls, int count) : GameAsyncOperation
    {
        private int left = count;

        public bool Done { init => Status = EOperationStatus.Succeed; }

        public bool WaitsSynchronously { get; init; }

        protected override void OnStart() => calls.Add("start " + name);

        protected override void OnUpdate()
        {
            calls.Add(name);
            if (--left == 0)
                Status = EOperationStatus.Succeed;
        }

        protected override void OnAbort() => calls.Add("abort " + name);

        protected override void OnWaitForAsyncComplete()
        {
            while (!ExecuteWhileDone())
            {
            }
        }
    }
}
