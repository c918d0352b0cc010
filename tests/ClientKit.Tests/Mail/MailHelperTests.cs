using Engine.Hosting;
using Plugins.ORVKStageMailSDK;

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
        first.OnCall = _ => events.AddEventListener("x", (IEventHandler)late);
        events.AddEventListener("x", (IEventHandler)first);
        events.AddEventListener("x", (IEventHandler)first);
        events.DispachEvent("x", null);
        events.RemoveEventListener((IEventHandler)first);
        events.RemoveEventListener((IEventHandler)late);
        events.DispachEvent("x", null);
        Assert.Equal((1, 1), (first.Calls.Count, late.Calls.Count));
        Assert.Empty(host.Entries);

        events.RemoveEventListener("x");
        events.DispachEvent("x", null);
        Assert.EndsWith("Did not add any IEventHandler of x in EventManager!", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void Gzip_reads_foreign_streams_and_rejects_other_text()
    {
        Assert.Equal("hello", GzipUtils.unGzip("H4sIAAAAAAAAA8tIzcnJBwCGphA2BQAAAA=="));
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
        Assert.Equal((expected, expected), (languages.GetMailLanguage(code), languages.GetMailLanguage("fr")));
    }
}
