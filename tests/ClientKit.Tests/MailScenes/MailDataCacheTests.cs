/*
 * Feeds mail lists straight into the client's mail cache and checks which page a mail lands on and
 * in what order, without a mail service. Mails turns a short text into mail objects, the cache's
 * callbacks file them, and Page reads a page back as a string of ids. The cache comes from
 * GetInstance while the host is created anew per test and disposed after it. One test also records
 * events to check when new pages are announced.
 */
using Engine.Hosting;
using Package.Runtime.DebugDemo;
using Plugins.ORVKStageMailSDK;

namespace ClientKit.Tests.MailScenes;

public sealed class MailDataCacheTests : IDisposable, IEventHandler
{
    /// <summary>
    /// The two special pages share one key space with the ordinary mail types, so they take the
    /// extreme int values.
    /// </summary>
    private const int Locked = int.MaxValue, SendBox = int.MinValue;

    private readonly HeadlessHost host = new();
    private readonly MailDataCache cache = MailDataCache.GetInstance();
    private readonly List<(string Name, object? Data)> events = [];

    public void Dispose() => host.Dispose();

    void IEventHandler.OnEvent(string type, object? data) => events.Add((type, data));

    // Mails are written as their id with marks: "^" top order, "L" locked. The page starts as: t^ | a bL c.
    [Theory]
    [InlineData("n", "t n a b c", "b")]
    [InlineData("n m", "t m n a b c", "b")]
    [InlineData("n^", "n t a b c", "b")]
    [InlineData("nL", "t n a b c", "b n")]
    [InlineData("cL", "t a b c", "c b")]
    [InlineData("b", "t a b c", "")]
    [InlineData("b^L", "t b a c", "b")]
    [InlineData("t", "a b c t", "b")]
    [InlineData("tL", "a b c t", "b t")]
    public void An_update_places_new_changed_and_moved_mails(string update, string page, string lockedPage)
    {
        // Top-ordered mails go in first, which gives "t a b c" on page 1 and "b" on the locked
        // page before the update.
        cache.onQueryTopOrderMailsCallBack(new() { [1] = Mails("t^") });
        cache.onQueryMailsCallBack(new() { [1] = Mails("a bL c") });
        List<ORVKMailData> changed = Mails(update);

        cache.onMailUpdateCallBack(changed);

        // Order matters as much as membership: "b^L" lifts b to just behind t, "t" loses its mark
        // and drops to the end, and a new "nL" joins the locked page after b while the known "cL"
        // goes before it.
        Assert.Equal((page, lockedPage), (Page(1), Page(Locked)));
        // The cache must hold the updated objects themselves, not copies or the old ones.
        Assert.All(changed, mail => Assert.Same(mail, cache.getOrvkMailData(1, mail.mailId)));
    }

    [Fact]
    public void The_first_report_of_a_mail_wins_and_pages_are_not_sorted()
    {
        // Here b arrives unsorted and keeps its place when reported again as top-ordered. The new
        // c goes to the front, e follows it and d is appended, giving "c e a b d". The known a is
        // skipped, so it never reaches the locked page.
        cache.onQueryMailsCallBack(new() { [1] = Mails("a b^") });
        cache.onQueryTopOrderMailsCallBack(new() { [1] = Mails("b^ c^") });
        cache.onQueryLockedMailsCallBack(Mails("a d e^"));

        Assert.Equal(("c e a b d", "e d"), (Page(1), Page(Locked)));
    }

    [Fact]
    public void Top_order_mails_under_the_locked_key_reach_their_own_page_and_the_locked_page_once()
    {
        cache.onQueryTopOrderMailsCallBack(new() { [Locked] = Mails("a^L") });

        Assert.Equal(("a", "a"), (Page(1), Page(Locked)));
    }

    [Fact]
    public void A_known_mail_that_is_not_on_its_page_moves_there()
    {
        // Mail a is filed under the send box key although its mailType is 1, so the update has to
        // take it from there to the front of page 1.
        cache.onQueryMailsCallBack(new() { [SendBox] = Mails("aL"), [1] = Mails("b") });

        cache.onMailUpdateCallBack(Mails("aL"));

        Assert.Equal(("", "a b", "a"), (Page(SendBox), Page(1), Page(Locked)));
    }

    [Fact]
    public void New_pages_of_an_update_are_announced_once_and_before_the_update()
    {
        this.ListenTo(CustomEventType.RefreshMailTypeUI, CustomEventType.OnNotifyMailUpdate);
        var observer = new ORVKMailNotificationObserverClass();
        // Type 7 and the send box (sf 2) are new pages here. The second update adds to page 7,
        // which exists by then, so no second refresh is expected.
        var first = new ORVKMailUpdateResult { mailList = [new() { mailId = "a", mailType = 7 }, new() { mailId = "b", sf = 2 }] };
        var second = new ORVKMailUpdateResult { mailList = [new() { mailId = "c", mailType = 7, order = 1 }] };

        observer.notifyMailUpdate(first);
        observer.notifyMailUpdate(second);

        Assert.Equal([("RefreshMailTypeUI", null), ("OnNotifyMailUpdate", first), ("OnNotifyMailUpdate", second)], events);
        Assert.Equal([7, SendBox], cache.GetMailTypeToMailList().Keys);
    }

    [Fact]
    public void A_type_list_zeroes_the_types_it_no_longer_names_but_not_the_special_pages()
    {
        Dictionary<int, int> first = new() { [3] = 2, [1] = 5, [Locked] = 4 };
        cache.SetMailTypes(first);

        cache.SetMailTypes(new() { [1] = 1, [9] = 6 });

        // The caller's own dictionary is checked because the cache keeps it and merges later lists
        // into it: 3 drops to 0 but keeps its key, and 9 is added.
        Assert.Equal(new() { [3] = 0, [1] = 1, [Locked] = 4, [9] = 6 }, first);
        Assert.Equal([3, 1, Locked, 9], cache.GetMailTypeToMailList().Keys);
    }

    [Fact]
    public void A_deleted_mail_leaves_all_pages_and_can_come_again()
    {
        cache.onQueryLockedMailsCallBack(Mails("a b^ c"));

        cache.onDeleteMailCallBack(["a", "b", "unknown"]);
        Assert.Equal(("c", "c"), (Page(1), Page(Locked)));

        // Deleting must also forget the id, or the rule that the first report wins would drop this
        // mail.
        cache.onQueryMailsCallBack(new() { [1] = Mails("a") });
        Assert.Equal("c a", Page(1));
    }

    [Fact]
    public void A_detail_copies_only_the_content()
    {
        cache.onQueryMailsCallBack(new() { [1] = Mails("a") });

        cache.OnQueryGameMailDetailInfo(new() { mailId = "a", mailType = 1, title = "other", content = "text" });

        Assert.True(cache.getOrvkMailData(1, "a") is { title: "", content: "text" });
    }

    [Fact]
    public void Works_before_the_first_type_list_and_without_a_database()
    {
        cache.ResetMe();
        Assert.Equal(0, cache.GetMailUnreadCountByType(1));

        cache.SetAllMailTypes();
        Assert.Equal([Locked, SendBox], cache.GetMailTypeToMailList().Keys);
    }

    [Theory]
    [InlineData(1, "", 0, true)]
    [InlineData(1, null, 0, true)]
    [InlineData(0, "", 0, false)]
    [InlineData(1, "yes", 0, false)]
    [InlineData(1, "", 2, false)]
    public void Only_an_open_unanswered_received_poll_needs_a_reply(long remaining, string? reply, byte sf, bool expected)
    {
        // With remaining 0 the deadline equals the current time and already counts as passed. A
        // null reply means unanswered, just like an empty one.
        var mail = new ORVKMailData { sf = sf, statisticData = new() { timeout = TimeHelper.ClientNowUTC() + remaining, reply = reply! } };

        Assert.Equal(expected, cache.bNeedReplyStatistic(mail));
    }

    /// <summary>
    /// Ids are one character long and the type is fixed at 1: "b^L" gives id "b", order 1, locked.
    /// An empty text would throw at the slice.
    /// </summary>
    private static List<ORVKMailData> Mails(string list) =>
    [
        .. list.Split(' ').Select(text => new ORVKMailData { mailId = text[..1], mailType = 1, order = (byte)text.Count('^'), isLock = text.Contains('L') }),
    ];

    private string Page(int type) => string.Join(' ', cache.GetMailListByType(type).Select(mail => mail.mailId));
}
