/*
 * Pins down the conversions of TypeChangeHelper: text to scalars, lists and dictionaries,
 * separated text, number bases, padding and bytes. Calls report an error code, 0 for success, and
 * hand the result back through an out parameter. The local Convert helper folds both into one
 * tuple, so that code and value are asserted together.
 */
using QUON.GameUtil.ErrCode;
using QUON.GameUtil.TypeChange;

namespace Client.Tests.Foundation.GameUtil;

public sealed class TypeChangeTests
{
    private enum Rank : short { Low = 1, High = 7 }

    [Fact]
    public void Strings_convert_to_scalars()
    {
        Assert.Equal((0, 7), Convert<int>(" 7 "));
        Assert.Equal((-15009, 0), Convert<int>(""));
        Assert.Equal((-15009, 0), Convert<int>("7.5"));
        Assert.Equal((-15009, (byte)0), Convert<byte>("256"));
        Assert.Equal((0, ulong.MaxValue), Convert<ulong>("18446744073709551615"));
        Assert.Equal((0, -1.5e3), Convert<double>("-1.5e3"));
        Assert.Equal((-15009, 0f), Convert<float>("1e39"));
        // Booleans follow a rule of their own: the word "false" converts to true, while "0"
        // converts to false.
        Assert.Equal((0, true), Convert<bool>("false"));
        Assert.Equal((0, false), Convert<bool>("0"));
        Assert.Equal((0, Rank.High), Convert<Rank>("7"));
        // A number without a named member, such as 9, is still accepted, whereas the member name
        // "High" is refused.
        Assert.Equal((0, (Rank)9), Convert<Rank>("9"));
        Assert.Equal((-15009, default(Rank)), Convert<Rank>("High"));
        Assert.Equal((0, "a"), Convert<string>("a"));
        // An unsupported target type reports success with its default value, which is why callers
        // can not tell it from a real conversion by the code.
        Assert.Equal((0, default(DateTime)), Convert<DateTime>("2024-01-01"));
        Assert.Equal((0, null), Convert<int[]>("1"));
    }

    [Fact]
    public void Lists_and_dictionaries_skip_invalid_entries()
    {
        Assert.Equal([1, 3], Convert<List<int>>("1,x,3").Value);
        Assert.Equal((-15016, null), Convert<List<int>>("  "));
        // "1" and "01" both parse to the key 1, and this duplicate fails the whole conversion.
        // ConvertStringToAnyMap below instead keeps the first value of a repeated key.
        Assert.Equal((-15009, null), Convert<Dictionary<int, string>>("1:a,01:b"));
        // The entry is kept rather than skipped, because converting "x" to DateTime counts as a
        // success with the default value.
        Assert.Equal([DateTime.MinValue], Convert<List<DateTime>>("x").Value);

        Assert.Equal(0, TypeChangeHelper.ConvertStringToAnyMap("a:1,b,c:2,a:3,d:x", out Dictionary<string, int> map));
        Assert.Equal(new Dictionary<string, int> { ["a"] = 1, ["c"] = 2 }, map);
        Assert.Equal(-15016, TypeChangeHelper.ConvertStringToAnyList("  ", out List<int> none));
        Assert.Empty(none);

        Assert.Equal(0, TypeChangeHelper.ParseListToString(new object?[] { 1.5, null, "b" }, out string text, ';'));
        Assert.Equal("1.5;;b", text);
    }

    /// <summary>
    /// An empty piece is kept at the start or in the middle, but a separator at the very end adds
    /// none. The long pieces have 31 and 39 characters.
    /// </summary>
    [Theory]
    [InlineData("a,,b", new[] { "a", "", "b" })]
    [InlineData("a,", new[] { "a" })]
    [InlineData(",a", new[] { "", "a" })]
    [InlineData("", new string[0])]
    [InlineData("0123456789012345678901234567890,123456789012345678901234567890123456789,x",
        new[] { "0123456789012345678901234567890", "123456789012345678901234567890123456789", "x" })]
    public void A_reader_is_split_at_the_separator(string source, string[] pieces) =>
        Assert.Equal(pieces, TypeChangeHelper.ReadStringFromReader(new StringReader(source), ','));

    /// <summary>
    /// Negative numbers use their 32-bit two's complement form outside base 10: -1 becomes
    /// 37777777777 in octal, and FFFFFFFF reads back as -1. On failure the result is an empty
    /// string, not null.
    /// </summary>
    [Theory]
    [InlineData("5", 10, 2, 0, "00000101")]
    [InlineData("2", 10, 2, 0, "10")]
    [InlineData("255", 10, 16, 0, "ff")]
    [InlineData("-1", 10, 8, 0, "37777777777")]
    [InlineData("FFFFFFFF", 16, 10, 0, "-1")]
    [InlineData("1", 3, 10, CErrCode.ERR_BASE_TYPE_CHANGE_PARAMETER_ERROR, "")]
    [InlineData("12", 2, 10, CErrCode.ERR_BASE_TYPE_CHANGE_EXCEPTION_ERROR, "")]
    [InlineData("4294967296", 10, 2, CErrCode.ERR_BASE_TYPE_CHANGE_EXCEPTION_ERROR, "")]
    [InlineData("-5", 16, 10, CErrCode.ERR_BASE_TYPE_CHANGE_EXCEPTION_ERROR, "")]
    [InlineData(null, 10, 10, CErrCode.ERR_BASE_TYPE_CHANGE_EXCEPTION_ERROR, "")]
    public void Integers_convert_between_bases(string? value, int from, int to, int code, string expected)
    {
        Assert.Equal(code, TypeChangeHelper.ConvertBase(value, from, to, out string result));
        Assert.Equal(expected, result);
    }

    [Fact]
    public void Strings_are_zero_padded_and_bytes_convert_to_an_int()
    {
        TypeChangeHelper.RepairZero("123", 5, out string padded);
        TypeChangeHelper.RepairZero("123456", 5, out string whole);
        Assert.Equal(("00123", "123456"), (padded, whole));
        // The first four bytes are read with the lowest first, and the fifth is ignored. Three
        // bytes are too few and give an error code.
        Assert.Equal(0, TypeChangeHelper.BytesToInt32([1, 0, 0, 0, 9], out int number));
        Assert.Equal(1, number);
        Assert.Equal(-15008, TypeChangeHelper.BytesToInt32([1, 0, 0], out _));
    }

    /// <summary>
    /// Tuple elements are evaluated from left to right, so the call has assigned value before the
    /// second element reads it.
    /// </summary>
    private static (int Code, T? Value) Convert<T>(string text) => (TypeChangeHelper.TryConvertValue(text, out T? value), value);
}
