/*
 * Pins the exact text of digests, signed query strings and clock values. The host's clock is set
 * or stepped by the test, which makes the timestamps predictable, and the local Md5 recomputes
 * each expected signature independently of EncryptHelper.
 */
using System.Security.Cryptography;
using System.Text;
using Engine.Hosting;
using Plugins.OrvkUtilSDK;

namespace ClientKit.Tests.Util;

public sealed class SignatureTests
{
    [Theory]
    [InlineData("", "d41d8cd98f00b204e9800998ecf8427e")]
    [InlineData("message digest", "f96b697d7cb7938d525a2f31aaf161d0")]
    public void Digests_are_lowercase_hex(string text, string digest)
    {
        Assert.Equal(digest, EncryptHelper.stringMD5(text));
        Assert.Equal(digest, EncryptHelper.calculateMD5ByFile(new MemoryStream(Encoding.UTF8.GetBytes(text)), true));
        // The two null cases differ: a null string gives null, a null stream an empty string.
        Assert.Null(EncryptHelper.stringMD5(null));
        Assert.Equal("", EncryptHelper.calculateMD5ByFile(null, true));
    }

    [Fact]
    public void Query_signatures_cover_their_timestamp()
    {
        using var host = new HeadlessHost { UtcNow = new DateTime(2026, 3, 1, 0, 0, 0, DateTimeKind.Utc) };
        const long now = 1772323200000;
        Assert.Equal(now, TimeHelper.ClientTimeNow());
        Assert.Equal($"s={Md5($"app{now}secret")}&a=app&t={now}&server_id=7&u=42", SignInfo.ConvertUrlParams("app", "secret", "42", 7));
        Assert.Equal($"a=app&t={now}&s={Md5($"app{now}secret")}", new SignInfo("app", "secret").ConvertUrlParams());
        // The user's variant hashes two pieces of the timestamp separately, "1772" from its start
        // and "0000" from its zeros, then hashes both digests together and appends the result to
        // the app and user.
        Assert.Equal($"a=app&t={now}&u=42&s={Md5("app42" + Md5(Md5("1772") + Md5("0000")))}", SignInfoWithUser.ConvertUrlParams("app", "42"));
        Assert.Equal(Md5(Md5("app42") + "5"), EncryptHelper.signInitConfig("app", "42", "5"));
        // Three digits are too few to cut those pieces from.
        Assert.ThrowsAny<ArgumentException>(() => EncryptHelper.stringTimeMD5("123", "app", "42"));
    }

    [Fact]
    public void The_server_clock_advances_from_the_synchronized_time()
    {
        using var host = new HeadlessHost();
        // A negative time is ignored, so the server clock still equals the client's.
        TimeHelper.SyncServerTime(-5);
        Assert.Equal(TimeHelper.ClientTimeNow(), TimeHelper.ServerTimeNow());
        TimeHelper.SyncServerTime(5_000);
        // Two seconds pass after the synchronization at 5,000 ms, which gives 7,000. A time equal
        // to now hasn't expired yet; one millisecond earlier has.
        host.Step(2);
        Assert.Equal(7_000, TimeHelper.ServerTimeNow());
        Assert.False(TimeHelper.Expired(7_000));
        Assert.True(TimeHelper.Expired(6_999));
        // The fraction is cut, not rounded: 7,999 ms show as second 7.
        Assert.Equal("UTC 1970-01-01 00:00:07", TimeHelper.GetVisualTimeUTC(7_999));
    }

    private static string Md5(string text) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));
}
