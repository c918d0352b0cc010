using Version = QUON.Common.Version;

namespace Client.Tests.Versions;

public sealed class VersionTests
{
    [Fact]
    public void Versions_compare_and_format_by_part_and_a_missing_part_sorts_before_zero()
    {
        string[] rising = ["1.2", "1.2.0", "1.2.0.0", "1.2.0.9000000000", "1.2.1", "1.10", "2.0"];
        Assert.Equal(rising, rising.Reverse().Select(Version.Parse).Order().Select(version => version.ToString()));
        Assert.True(new Version(1, 2, 3) == Version.Parse(" 1.+2.3 "));
        Assert.True(new Version("1.2") >= new Version(1, 2));
        Assert.Equal(1, new Version().CompareTo((object?)null));
        Assert.Equal(("1.2", ""), (new Version(1, 2, 3, 4).ToString(2), new Version(1, 2).ToString(0)));
        Assert.Throws<ArgumentException>(() => new Version(1, 2).ToString(3));
        Assert.Equal((5, 6), (new Version(0, 0, 0, (5 << 16) + 6).MajorRevision, new Version(0, 0, 0, (5 << 16) + 6).MinorRevision));
        Assert.Equal(0x1020_3004, new Version(1, 2, 3, 4).GetHashCode());
    }

    [Theory]
    [InlineData(null, typeof(ArgumentNullException), "input")]
    [InlineData("1", typeof(ArgumentException), "Arg_VersionString")]
    [InlineData("1.2.3.4.5", typeof(ArgumentException), "Arg_VersionString")]
    [InlineData("1.-2", typeof(ArgumentOutOfRangeException), "version")]
    [InlineData("1.2.-3", typeof(ArgumentOutOfRangeException), "build")]
    [InlineData("1.2.3.-4", typeof(ArgumentOutOfRangeException), "revision")]
    [InlineData("1.x", typeof(FormatException), "x")]
    [InlineData("1.9999999999", typeof(OverflowException), "Int32")]
    public void Parsing_an_invalid_version_throws(string? text, Type error, string about)
    {
        Exception thrown = Assert.Throws(error, () => Version.Parse(text!));
        Assert.Contains(about, thrown.Message);
        Assert.False(Version.TryParse(text, out _));
    }
}
