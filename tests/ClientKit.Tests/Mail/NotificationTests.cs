using System.Reflection;
using Plugins.ORVKStageMailSDK;

namespace ClientKit.Tests.Mail;

public sealed class NotificationTests : MailFixture
{
    public NotificationTests() => Link.AnswersInit = false;

    internal interface IBothObservers : ORVKMailNotificationObserver, ORVKMailNotificationJsonObserver;

    private static ORVKMailNotificationObserverWrapper Wrapper => Sdk.getObserver()!;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Every_entry_point_reaches_the_observer_method_of_its_name(bool asJson)
    {
        Init(observer: asJson ? CallRecorder.Of<IBothObservers>() : null);
        var reached = new HashSet<string>();
        foreach (MethodInfo entry in Wrapper.GetType().GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly))
        {
            object?[] arguments = [.. entry.GetParameters().Select(p => p.ParameterType == typeof(string) ? "{}" : Activator.CreateInstance(p.ParameterType))];
            Game.Calls.Clear();
            entry.Invoke(Wrapper, arguments);
            Sdk.notifyQueue();
            if (entry.Name == "notifyGameMailListAfterTime")
            {
                Assert.Empty(Game.Calls);
                Assert.True(Logged("The mail notification notifyGameMailListAfterTime is dropped"));
                continue;
            }

            (string method, object? received) = Assert.Single(Game.Calls);
            Assert.Equal(entry.Name == "noQueryMailListLockResult" ? "onQueryMailListLockResult" : entry.Name, method);
            if (arguments is [{ } sent] && asJson)
                Assert.Equal(sent as string ?? MailJson.Write(sent), received);
            else if (arguments is [not (string or ORVKMailDataResult) and var record])
                Assert.Same(record, received);
            reached.Add(method);
        }

        Assert.Equal(23, reached.Count);
    }

    [Fact]
    public void A_json_observer_gets_the_text_as_it_was_when_queued_and_a_typed_one_the_mail_itself()
    {
        var detail = new ORVKMailDataResult { data = new ORVKMailData { title = "before" } };
        Init(observer: CallRecorder.Of<ORVKMailNotificationJsonObserver>());
        Wrapper.notifyGameMailDetailInfo(detail);
        detail.data.title = "after";
        Sdk.notifyQueue();
        Assert.Equal("before", ORVKMailDataResult.fromJson((string?)Game.Calls[0].Argument)!.data!.title);

        Sdk.destroyMailSDK();
        Init();
        Wrapper.notifyGameMailDetailInfo(detail);
        Sdk.notifyQueue();
        Assert.Same(detail.data, Game.Calls[0].Argument);
    }

    [Fact]
    public void Each_call_delivers_five_in_order_without_counting_empty_entries()
    {
        Init();
        for (int i = 0; i < 12; i++)
        {
            Sdk.enqueue(null);
            Wrapper.onRedPointCountMail(new ORVKMailUnreadInfo { unreadCount = i });
        }

        foreach (int delivered in (int[])[5, 10, 12])
        {
            Sdk.notifyQueue();
            Assert.Equal(Enumerable.Range(0, delivered), Game.Arguments<ORVKMailUnreadInfo>("onRedPointCountMail").Select(info => info.unreadCount));
        }

        Wrapper.notifyGameResetTimeMarks();
        Sdk.clearQueue();
        Assert.Equal(0, Allocations.Of(Sdk.notifyQueue, times: 1000));
        Assert.Equal(12, Game.Calls.Count);
    }

    [Fact]
    public void An_observer_may_throw_queue_more_or_destroy_the_sdk()
    {
        Init();
        Wrapper.notifyStartMailSDKInit();
        Wrapper.notifyFinishMailSDKInit();
        Game.OnCall = _ => throw new InvalidOperationException();
        Assert.Throws<InvalidOperationException>(Sdk.notifyQueue);

        Game.OnCall = method =>
        {
            Sdk.resetTimeMarks();
            if (method == "notifyGameResetTimeMarks")
                Sdk.destroyMailSDK();
        };
        Sdk.notifyQueue();
        CallRecorder destroyed = Game;
        Init();
        Sdk.notifyQueue();
        Assert.Equal(["notifyStartMailSDKInit", "notifyFinishMailSDKInit", "notifyGameResetTimeMarks"], destroyed.Methods);
        Assert.Empty(Game.Calls);
    }

    [Fact]
    public void An_observer_that_asks_for_more_results_gets_them_later()
    {
        Init();
        Wrapper.notifyGameResetTimeMarks();
        int depth = 0;
        Game.OnCall = _ =>
        {
            Assert.Equal(1, ++depth);
            Wrapper.notifyGameResetTimeMarks();
            Sdk.notifyQueue();
            depth--;
        };
        Sdk.notifyQueue();
        Assert.Equal(5, Game.Calls.Count);
    }

    [Fact]
    public void Without_an_observer_results_are_dropped()
    {
        Sdk.initMailSDK("quon", "device", 7, 0, Role, "", 0, 0, 0, ORVKLanguage.EN, "", null, (ORVKMailNotificationObserver?)null, 0);
        Wrapper.onDeleteMailIds(new());
        Sdk.notifyQueue();
        Assert.True(Logged("OnNotifyGameDeleteIdsMail : the observer is null;"));
        Assert.False(Logged("funName"));
    }
}
