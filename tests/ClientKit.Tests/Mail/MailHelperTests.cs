/*
 * Checks the mail client's small helpers one by one: event dispatch, time conversion, gzip text,
 * the cached clock and the choice of language. The helpers share static or singleton state with
 * the host, which supplies the settable clock and collects the log entries, so each test runs on a
 * fresh host.
 */
using Engine.Hosting;
using Plugins.ORVKStageMailSDK;
using RealtimeTime = Plugins.ORVKStageWebSocketSDK.TimeHelper;

namespace ClientKit.Tests.Mail;

public sealed class MailHelperTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void Listeners_are_called_once_in_order_and_may_register_others_meanwhile()
    {
        CustomEventManager events = CustomEventManager.GetInstance();
        CallRecorder first = CallRecorder.Of<IEventHandler>(), late = CallRecorder.Of<IEventHandler>();
        // The late listener joins during the first dispatch and is removed before the second, so
        // its one call must come from the dispatch that was already running. Registering the first
        // one twice still gives one call.
        first.OnCall = _ => events.AddEventListener("x", (IEventHandler)late);
        events.AddEventListener("x", (IEventHandler)first);
        events.AddEventListener("x", (IEventHandler)first);
        events.DispachEvent("x", null);
        events.RemoveEventListener((IEventHandler)first);
        events.RemoveEventListener((IEventHandler)late);
        events.DispachEvent("x", null);
        Assert.Equal((1, 1), (first.Calls.Count, late.Calls.Count));
        Assert.Empty(host.Entries);

        // One that leaves and throws costs its neighbour nothing.
        first.OnCall = _ =>
        {
            events.RemoveEventListener((IEventHandler)first);
            throw new InvalidOperationException();
        };
        events.AddEventListener("x", (IEventHandler)first);
        events.AddEventListener("x", (IEventHandler)late);
        // The exception reaches the caller only after the remaining listeners have run, which is
        // why the late one also counts 2.
        Assert.Throws<InvalidOperationException>(() => events.DispachEvent("x", null));
        Assert.Equal((2, 2), (first.Calls.Count, late.Calls.Count));

        // Removing the whole event type makes the next dispatch log an error, whereas removing the
        // listeners one by one above left the log empty.
        events.RemoveEventListener("x");
        events.DispachEvent("x", null);
        Assert.EndsWith("Did not add any IEventHandler of x in EventManager!", Assert.Single(host.Entries).Text);
    }

    /// <summary>
    /// The largest DateTime is about 253402300799999 ms after 1970. The first value is beyond that,
    /// so it is clamped to the end of year 9999 instead of throwing.
    /// </summary>
    [Theory]
    [InlineData(1_755_489_419_058_000, "UTC 9999-12-31 23:59:59")]
    [InlineData(long.MaxValue, "UTC 9999-12-31 23:59:59")]
    [InlineData(long.MinValue, "UTC 0001-01-01 00:00:00")]
    public void A_time_outside_the_calendar_is_shown_as_the_nearest_one(long time, string shown)
    {
        const string format = "'UTC' yyyy-MM-dd HH:mm:ss";
        Assert.Equal(shown, TimeHelper.GetMailTime(time));
        Assert.Equal(shown, TimeHelper.ConvertJavaMiliSecondToUTCDateTime(time, DateTimeKind.Utc).ToString(format));
        Assert.Equal(shown, RealtimeTime.ConvertUnixMiliSecondToUTCDateTime(time, DateTimeKind.Utc).ToString(format));
    }

    [Fact]
    public void Gzip_reads_foreign_streams_and_rejects_other_text()
    {
        Assert.Equal("hello", GzipUtils.unGzip("H4sIAAAAAAAAA8tIzcnJBwCGphA2BQAAAA=="));
        // The leading byte order mark and the surrogate pairs have to survive the round trip; a
        // decoder that strips the mark would return a shorter text.
        string text = "\ufeff" + string.Concat(Enumerable.Repeat("狼🐺", 5000));
        Assert.Equal(text, GzipUtils.unGzip(GzipUtils.gzip(text)));
        Assert.Equal(("", ""), (GzipUtils.gzip(null), GzipUtils.unGzip("")));
        Assert.Throws<FormatException>(() => GzipUtils.unGzip("no Base64!"));
        Assert.Throws<InvalidDataException>(() => GzipUtils.unGzip("bm90IGd6aXAgYXQgYWxs"));
    }

    [Fact]
    public void The_cached_clock_moves_only_when_it_is_advanced()
    {
        host.UtcNow = DateTime.UnixEpoch.AddMilliseconds(86_400_500);
        Assert.Equal(86_400_500, TimeHelper.ClientNowUTC());
        // The host clock goes 10 s ahead, but the cached one moves by the 512 ms passed in:
        // 86400500 + 512 = 86401012 ms, shown as 00:00:01. Reading the host would give 00:00:10.
        // The update also sets the controller's accumulated time back to 0.
        host.UtcNow += TimeSpan.FromSeconds(10);
        MailController.getInstance().mLogic_UTCTimeUpdate = 512;
        TimeHelper.UpdateClientNowUTC(512);
        Assert.Equal("UTC 1970-01-02 00:00:01", TimeHelper.GetMailTime(TimeHelper.ClientNowUTC()));
        Assert.Equal(0, MailController.getInstance().mLogic_UTCTimeUpdate);
    }

    [Theory]
    [InlineData("zh-Hant", ORVKLanguage.ZH_TW)]
    [InlineData("zh-CN", ORVKLanguage.ZH_CN)]
    [InlineData("pt", ORVKLanguage.PT)]
    [InlineData("zh-TW", ORVKLanguage.EN)]
    [InlineData(null, ORVKLanguage.EN)]
    public void The_first_language_code_is_final(string? code, ORVKLanguage expected)
    {
        var languages = new ORVKLanguageUtils();
        // The tuple is evaluated from left to right, so "fr" is asked second and must repeat the
        // first answer, even where that was the EN given for null or an unknown code.
        Assert.Equal((expected, expected), (languages.GetMailLanguage(code), languages.GetMailLanguage("fr")));
    }
}
