using Engine.Hosting;
using quon.engine.Utility;

namespace Client.Tests.Startup;

public sealed class ConversionTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void Strings_parse_to_numbers_and_invalid_parts_to_zero()
    {
        Assert.Equal([1, 0, 3], "1,,3".ToIntArray(","));
        Assert.Equal("ToIntArray error value:  str: 1,,3", Assert.Single(host.Entries).Text);
        Assert.Equal([[1.5f], [2, 0]], "1.5|2,x".ToNestFloatArray("|", ","));
        Assert.Equal("ToNestFloatArray error value: x str: 1.5|2,x", host.Entries[1].Text);
        Assert.Empty("".ToNestIntArray("|", ","));
        Assert.Equal(new Vector3(3, 0, 4), "3,4".Str2ToVector3(","));
        Assert.Equal(new Vector3(1, 2, 3), "1,2,3,x".Str3ToVector3(","));
        Assert.Equal(Vector3.Zero, "1,2".Str3ToVector3(","));
        Assert.Equal(new Vector2(0, 2), "x,2".Str2ToVector2(","));
        Assert.Equal((7, 0L, 2.5f), ("7".SafeToInt(), "a".SafeToLong(), "2.5".SafeToFloat()));
    }

    [Fact]
    public void The_legacy_helpers_parse_numbers_and_hash_strings()
    {
        Assert.Equal([5, 0], Runebook.Util.StringToInts("5;b"));
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", Runebook.Util.md5("abc"));
    }

    [Fact]
    public void Lists_convert_to_vectors_and_dictionaries()
    {
        Assert.Equal(new Vector3(1, 0, 3), new List<string> { "1", "x", "3" }.ListToVec3());
        Assert.Equal(Vector3.Zero, new List<double> { 1, 2 }.ListToVec3());
        TextWriter console = Console.Out;
        using var written = new StringWriter();
        Console.SetOut(written);
        try
        {
            var table = new List<string> { "a=1", "b", "a=2=3", "c=x" }.ToDictionary(key => key, int.Parse, "=");
            Assert.Equal(new() { ["a"] = 2 }, table);
        }
        finally
        {
            Console.SetOut(console);
        }

        Assert.Contains("Invalid format for item: b", written.ToString());
        Assert.Contains("Unable to convert item 'c=x': ", written.ToString());
    }

    [Theory]
    [InlineData(1, 0.5f, 0, 2, 1)]
    [InlineData(4, 2, 2.4169f, 8, 4)]
    [InlineData(0, 0, 0, 0, 0)]
    public void A_colour_gets_brighter_and_keeps_its_hue(float red, float green, float exposure, float brighterRed, float brighterGreen)
    {
        var colour = new HDRColorMutator(new Color(red, green, 0, 1));
        Assert.Equal(exposure, colour.Intensity, 3);
        colour.Intensity += 1;
        Assert.Equal((brighterRed, brighterGreen, 1), (colour.hdrColor.R, colour.hdrColor.G, colour.hdrColor.A));
        colour.Intensity -= 1;
        Assert.Equal((red, green), (colour.hdrColor.R, colour.hdrColor.G));
    }

    [Fact]
    public void An_hdr_colour_decomposes_into_an_8_bit_base_colour()
    {
        HDRColorMutator.DecomposeHdrColor(new Color(4, 2, 0, 1), out Color32 fitting, out _);
        Assert.Equal(new Color32(191, 96, 0, 255), fitting);
    }
}
