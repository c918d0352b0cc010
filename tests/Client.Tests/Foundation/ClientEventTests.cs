using Engine.Hosting;
using QUON.Common.ClientEvent;

namespace Client.Tests.Foundation;

public sealed class ClientEventTests
{
    private readonly List<string> calls = [];

    [Fact]
    public void Queued_events_without_parameters_are_merged_within_a_frame()
    {
        using var host = new HeadlessHost();
        ClientEventManager events = ClientEventManager.Instance;
        events.RegisterEvent(7, eve => calls.Add($"{eve.eventId}:{eve.GetParameter<int>(0)}"));
        events.PushEvent(7, false);
        events.PushEvent(7, false);
        events.PushEvent(7);
        events.PushEvent(7, false, 0, 1);
        events.PushEvent(7, false, 0, 2);
        events.OnUpdate(0);
        Assert.Equal(["7:0", "7:1", "7:2"], calls);
        events.PushEvent(7);
        Assert.Equal(4, calls.Count);
    }

    [Fact]
    public void A_delayed_event_waits_for_the_frames_to_add_up()
    {
        using var host = new HeadlessHost();
        ClientEventManager.Instance.RegisterEvent(1, _ => calls.Add("due"));
        ClientEventManager.Instance.PushEvent(1, false, 0.5f);
        for (int frame = 0; frame < 3; frame++)
        {
            Assert.Empty(calls);
            host.Step(0.2f);
            MgrBase.UpdateAll(100);
        }

        Assert.Equal(["due"], calls);
    }

    [Fact]
    public void Only_events_with_parameters_can_be_raised_recursively()
    {
        using var host = new HeadlessHost();
        ClientEventManager events = ClientEventManager.Instance;
        events.RegisterEvent(1, eve =>
        {
            calls.Add("depth " + eve.GetParameter<int>(0));
            events.PushEvent(1);
            events.PushEvent(1, false);
            if (eve.GetParameter<int>(0) < 2)
                events.PushEvent(1, true, 0, eve.GetParameter<int>(0) + 1);
        });
        events.PushEvent(1);
        events.OnUpdate(0);
        Assert.Equal(["depth 0", "depth 1", "depth 2"], calls);
    }

    [Fact]
    public void A_failing_handler_is_logged_and_the_next_one_runs()
    {
        using var host = new HeadlessHost();
        ClientEvent? kept = null;
        ClientEventManager.Instance.RegisterEvent(3, Fails);
        ClientEventManager.Instance.RegisterEvent(3, eve => kept = eve);
        ClientEventManager.Instance.PushEvent(3, true, 0, "x");
        Assert.StartsWith("3 --- Client.Tests.Foundation.ClientEventTests --- Fails --- System.NotSupportedException", Assert.Single(host.Entries).Text);
        Assert.Equal((-1, null), (kept!.eventId, kept.GetParameter<string>(0)));
    }

    [Fact]
    public void Unregistering_is_deferred_until_the_dispatch_ends()
    {
        using var host = new HeadlessHost();
        ClientEventManager events = ClientEventManager.Instance;
        void Second(ClientEvent eve) => calls.Add("second " + eve.eventId);
        void First(ClientEvent eve)
        {
            events.UnRegisterEvent(1, First);
            events.UnRegisterEvent(1, Second);
            events.UnRegisterEvent(1, Second);
            // These nested dispatches end while the outer one is still iterating over its handlers.
            events.PushEvent(2);
            if (!eve.GetParameter<bool>(0))
                events.PushEvent(1, true, 0, true);
        }

        events.RegisterEvent(1, First);
        events.RegisterEvent(1, Second);
        events.RegisterEvent(2, Second);
        events.PushEvent(1);
        Assert.Equal(["second 2", "second 2", "second 1", "second 1"], calls);
        calls.Clear();
        events.PushEvent(1);
        events.PushEvent(2);
        Assert.Equal(["second 2"], calls);

        events.RegisterEvent(1, Second);
        events.PushEvent(1);
        events.PushEvent(1);
        Assert.Equal(["second 2", "second 1", "second 1"], calls);
    }

    [Fact]
    public void Registering_again_cancels_a_deferred_removal()
    {
        using var host = new HeadlessHost();
        ClientEventManager events = ClientEventManager.Instance;
        void Handler(ClientEvent eve)
        {
            calls.Add("call");
            events.UnRegisterEvent(1, Handler);
            events.RegisterEvent(1, Handler);
        }

        events.RegisterEvent(1, Handler);
        events.RegisterEvent(1, _ => events.UnRegisterAllFun(1));
        events.RegisterEvent(1, _ => Assert.Fail("All were removed."));
        events.PushEvent(1);
        events.PushEvent(1);
        Assert.Equal(["call"], calls);
    }

    [Fact]
    public void Parameters_are_read_by_index_and_type()
    {
        var eve = new ClientEvent();
        eve.SetEvent(1, 0, ["text", 5, null]);
        Assert.Equal((5, 0, 0, "text"), (eve.GetParameter<int>(1), eve.GetParameter<int>(0), eve.GetParameter<int>(9), eve.GetParameter<string>(0)));
        Assert.True(eve.GetParameter(2, out int nothing) && nothing == 0);
        Assert.False(eve.GetParameter(0, out int _) || eve.GetParameter(3, out int _) || eve.GetParameter(-1, out int _));
    }

    private void Fails(ClientEvent eve) => throw new NotSupportedException();
}
