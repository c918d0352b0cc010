using Engine.Hosting;
using QUON.GameUtil;
using QUON.GameUtil.Bit;
using QUON.GameUtil.Collections;
using QUON.GameUtil.Str;
using QUON.GameUtil.TimeAPI;

namespace Client.Tests.Foundation.GameUtil;

public sealed class FormattingTests
{
    private static readonly DateTime evening = new(2024, 3, 5, 21, 7, 9);

    [Theory]
    [InlineData(0, "0B")]
    [InlineData(999, "999B")]
    [InlineData(1000, "0.977KB")]
    [InlineData(1536, "1.5KB")]
    [InlineData(1600, "1.56KB")]
    [InlineData(1023999, "1E+03KB")]
    [InlineData(1ul << 50, "1PB")]
    [InlineData(1ul << 60, "1024PB")]
    [InlineData(ulong.MaxValue, "16384PB")]
    public void Byte_sizes_have_three_significant_digits(ulong bytes, string text) => Assert.Equal(text, NumberFormatter.ToBytesString(bytes));

    [Theory]
    [InlineData(1234567, 1, 2, "1.23M")]
    [InlineData(1234567, 2, 2, "1234.57K")]
    [InlineData(1600, 1, 0, "2K")]
    [InlineData(999, 1, 2, "999")]
    [InlineData(2000000, 1, 2, "2M")]
    [InlineData(-5000, 1, 2, "-5000")]
    [InlineData(5000, 0, 2, "")]
    public void Large_numbers_are_abbreviated(long number, int digits, int decimals, string text) =>
        Assert.Equal(text, NumberFormatter.BriefNumber(number, [3, 6, 9], ["K", "M", "B"], digits, decimals));

    [Theory]
    [InlineData(0, "2024-03-05")]
    [InlineData(1, "2024-03-05 21:07:09")]
    [InlineData(2, "2024/03/05")]
    [InlineData(3, "2024年03月05日")]
    [InlineData(4, "03-05")]
    [InlineData(5, "03/05")]
    [InlineData(6, "03月05日")]
    [InlineData(7, "2024-03")]
    [InlineData(8, "2024/03")]
    [InlineData(9, "2024年03月")]
    [InlineData(10, "")]
    public void Dates_are_formatted_by_mode(int mode, string text)
    {
        Assert.Equal(text == "" ? -15019 : 0, TimeHelper.FormatDate(evening, mode, out string result));
        Assert.Equal(text, result);
    }

    [Fact]
    public void Missing_dates_stand_for_now()
    {
        using var host = new HeadlessHost { UtcNow = evening.ToUniversalTime() };
        TimeHelper.GetFormatDate(default, 'd', out string date);
        TimeHelper.GetFormatTime(default, ':', out string time);
        Assert.Equal(("2024d03d05", "09:07:09"), (date, time));
        Assert.Equal(-15019, TimeHelper.DateDiff(default, evening, out TimeSpan none));
        Assert.Equal(TimeSpan.Zero, none);
    }

    [Fact]
    public void Month_lengths_differences_and_timestamps_are_computed()
    {
        Assert.Equal(0, TimeHelper.GetMonthLastDate(2024, 2, out int days));
        Assert.Equal(29, days);
        Assert.Equal(-15019, TimeHelper.GetMonthLastDate(2024, 13, out days));
        Assert.Equal(0, days);

        TimeHelper.DateDiff(evening, evening.AddHours(2), out TimeSpan difference);
        Assert.Equal(TimeSpan.FromHours(2), difference);
        Assert.Equal(1709672829.5, TimeHelper.ConvertTimeToTimestamp(TimeHelper.ConvertTimeStampToTime(1709672829.5)));
        Assert.Equal("2024-03-05 21:07:09", TimeHelper.FormatTime((double)evening.ToBinary()));
    }

    [Fact]
    public void Strings_are_replaced_counted_cut_and_validated()
    {
        Assert.Equal((0, "aXabc"), (StringHelper.ReplaceFirst("abcabc", "bc", "X", out string replaced), replaced));
        Assert.Equal((0, "abcaX"), (StringHelper.ReplaceFirst("abcabc", "bc", "X", out replaced, 2), replaced));
        Assert.Equal((-15015, "abc"), (StringHelper.ReplaceFirst("abc", "bc", "X", out replaced, 9), replaced));
        Assert.Equal((-15014, "abc"), (StringHelper.ReplaceFirst("abc", "abcd", "X", out replaced), replaced));
        Assert.Equal((-15013, "abc"), (StringHelper.ReplaceFirst("abc", "", "X", out replaced), replaced));
        Assert.Equal((-15012, ""), (StringHelper.ReplaceFirst(null, "a", "X", out replaced), replaced));

        Assert.Equal((0, 2), (StringHelper.CountString("aabb", "ab", out int count), count));
        Assert.Equal((0, 0), (StringHelper.CountString("abc", "\u00AD", out count), count));
        Assert.Equal((-15016, 0), (StringHelper.CountString("abc", "", out count), count));
        Assert.Equal((0, "a,b"), (StringHelper.DelLastChar("a,b,c", ",", out string cut), cut));
        Assert.Equal((0, "abc"), (StringHelper.DelLastChar("abc", ",", out cut), cut));
        Assert.Equal([0, -15015, -15016, -15018], new[] { "a1", "a", null, "" }.Select(value => StringHelper.QuickValidate("[0-9]", value)));
    }

    [Fact]
    public void Progress_is_weighted()
    {
        var progress = new TotlePercent();
        Assert.Equal(0, progress.GetTotlePercent());
        progress.Add("a", 1, 0.5f);
        progress.Add("b", 3);
        progress.Add("b", 100, 1);
        progress.SetPercent("b", 1);
        progress.SetPercent("c", 1);
        Assert.Equal(0.875f, progress.GetTotlePercent());
        progress.Clear();
        progress.Add("weightless", 0, 1);
        Assert.Equal(0, progress.GetTotlePercent());
    }

    [Fact]
    public void Bits_are_set_and_cleared_within_the_width_of_the_type()
    {
        byte small = 0;
        Assert.Equal(0, BitHelper.BitSetN(ref small, 7));
        Assert.Equal(-15001, BitHelper.BitSetN(ref small, 8));
        Assert.Equal(128, small);
        short signed = 0;
        BitHelper.BitSetN(ref signed, 15);
        Assert.Equal(short.MinValue, signed);
        ulong wide = ulong.MaxValue;
        Assert.Equal(0, BitHelper.BitResetN(ref wide, 63));
        Assert.Equal(ulong.MaxValue >> 1, wide);
        Assert.False(BitHelper.BitCheck(wide, 63));
        Assert.False(BitHelper.BitCheck(-1, -1));
        Assert.True(BitHelper.BitCheck(-1, 31));
    }

    [Fact]
    public void A_bundle_keeps_values_by_their_exact_type()
    {
        Bundle bundle = new Bundle().SetValue("a", 1).SetValue("b", new List<int> { 1, 2 }).SetValue("c", "x");
        Assert.Equal("[Bundle] : {a:1, b:[1, 2], c:x}", bundle.ToString());
        Assert.False(bundle.Contains<long>("a"));
        Assert.Equal(0, bundle.GetValue<long>("a"));
        Assert.Equal(1, bundle.GetValue<int>("a"));
        Assert.True(bundle.Contains<IEnumerable<int>>("b"));
        Assert.False(bundle.SetValue<string>("c", null).Contains("c"));
    }
}
