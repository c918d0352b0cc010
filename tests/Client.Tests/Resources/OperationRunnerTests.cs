using BrennAsset;
using Engine.Hosting;

namespace Client.Tests.Resources;

public sealed class OperationRunnerTests
{
    [Fact]
    public void An_operation_runs_from_the_next_update_and_raises_Completed_once()
    {
        using var host = new HeadlessHost();
        var calls = new List<string>();
        var first = new Steps(2);
        first.Completed += operation => calls.Add($"first {operation.Status} {operation.Progress}");
        first.Stepped = () =>
        {
            if (first.Taken == 1)
                OperationSystem.StartOperation(new Steps(1) { Stepped = () => calls.Add("second") });
        };
        OperationSystem.StartOperation(first);
        Assert.Equal((true, 0), (first.Started, first.Taken));
        OperationSystem.Update();
        Assert.Empty(calls);
        OperationSystem.Update();
        OperationSystem.Update();
        Assert.Equal(["first Succeed 1", "second"], calls);

        first.Completed += _ => calls.Add("late");
        Assert.Equal("late", calls[^1]);
        Assert.True(first.Task.IsCompleted);
        Assert.False(((System.Collections.IEnumerator)first).MoveNext());
    }

    [Fact]
    public void An_operation_that_throws_does_not_make_another_complete_twice()
    {
        using var host = new HeadlessHost();
        int ended = 0;
        var good = new Steps(1);
        good.Completed += _ => ended++;
        var bad = new Steps(9) { Stepped = () => throw new NotSupportedException() };
        OperationSystem.StartOperation(good);
        OperationSystem.StartOperation(bad);
        Assert.Throws<NotSupportedException>(OperationSystem.Update);
        Assert.Throws<NotSupportedException>(OperationSystem.Update);
        bad.Stepped = null;
        OperationSystem.Update();
        Assert.Equal((1, 1), (ended, good.Taken));
    }

    private sealed class Steps(int count) : GameAsyncOperation
    {
        public bool Started { get; private set; }
        public int Taken { get; private set; }
        public Action? Stepped { get; set; }

        protected override void OnStart() => Started = true;

        protected override void OnUpdate()
        {
            Stepped?.Invoke();
            if (++Taken == count)
                Status = EOperationStatus.Succeed;
        }
    }
}
