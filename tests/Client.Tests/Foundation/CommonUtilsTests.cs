using Engine.Application;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using QUON.Common.Config;

namespace Client.Tests.Foundation;

public sealed class CommonUtilsTests
{
    [Fact]
    public void Paths_start_at_the_scene_root_or_a_given_ancestor()
    {
        using var host = new HeadlessHost();
        var a = new SceneObject("a");
        var b = new SceneObject("b", a.Transform);
        var c = new SceneObject("c", b.Transform);
        Assert.Equal(("a/b/c", "b/c", "a/b/c", ""), (CommonUtils.GetFullPath(c), CommonUtils.GetFullUIPath(c, b),
            CommonUtils.GetFullUIPath(c, new SceneObject("x")), CommonUtils.GetFullPath(null)));
    }

    [Theory]
    [InlineData("101", 5)]
    [InlineData("0001", 1)]
    [InlineData("", 0)]
    [InlineData("100000000000000000000000000000001", 1)]
    public void Masks_are_read_from_the_right(string text, int mask) => Assert.Equal(mask, CommonUtils.GetMask(text));

    [Theory]
    [InlineData(1023, "1023B")]
    [InlineData(1024, "1KB")]
    [InlineData(1600, "2KB")]
    [InlineData(1048576, "1.0MB")]
    [InlineData(1572864, "1.5MB")]
    [InlineData(5_000_000_000, "4768.4MB")]
    public void Byte_sizes_are_formatted(long size, string text) => Assert.Equal(text, CommonUtils.SizeConvertToString(size));

    [Theory]
    [InlineData("", 0, 0, 0, 0)]
    [InlineData("#F", 1, 1, 1, 1)]
    [InlineData("#00", 0, 1, 1, 1)]
    [InlineData("#FF0000", 1, 0, 0, 1)]
    [InlineData("#fF000080", 1, 0, 0, 128 / 255f)]
    public void Hex_colours_are_parsed(string text, float r, float g, float b, float a) =>
        Assert.Equal(new Color(r, g, b, a), CommonUtils.GetColorByFFFormat(text, Color.Clear));

    [Fact]
    public void Strings_are_split_and_formatted()
    {
        using var host = new HeadlessHost();
        Assert.Equal("#ff7f00ff", CommonUtils.GetColorString(new Color(1, 0.5f, 0)));
        Assert.Equal([1, 0, -3], CommonUtils.GetIntArr("1:x:-3")!);
        Assert.Equal([1.5f, 0], CommonUtils.GetFloatArr("1.5:")!);
        Assert.Null(CommonUtils.GetIntArr(""));
        Assert.Equal(("b a", "{0}"), (CommonUtils.SuperStringFormat("{1} {0}", "a,b"), CommonUtils.SuperStringFormat("{0}", "")));
        Assert.Equal("{2}", CommonUtils.SuperStringFormat("{2}", "a,b"));
        Assert.StartsWith("严重错误！！！ 字符串和参数不匹配   at ", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void Lists_are_copied_and_filtered()
    {
        using var host = new HeadlessHost();
        List<int> list = [1, 2];
        CommonUtils.CopyFrom(list, [2, 3, 3]);
        CommonUtils.CopyFrom(list, [2], autoUniqueness: false);
        CommonUtils.CopyFrom(list, null);
        Assert.Equal([1, 2, 3, 2], list);
        CommonUtils.FilterAdv(list, value => value > 1);
        Assert.Equal([2, 3], list);
        Assert.Equal([3], CommonUtils.Filter(list, value => value > 2)!);
        Assert.Contains(CommonUtils.GetRandom(list), list);
        Assert.Equal(0, CommonUtils.GetRandom<int>([]));
    }

    [Fact]
    public void Render_textures_have_the_given_size_or_that_of_the_screen()
    {
        using var host = new HeadlessHost(new HostSettings { Width = 20, Height = 30 });
        TargetTexture atlas = CommonUtils.CreateDynamicAtlasRenderTexture(64, 32, 0, PixelFormat.Rgba8);
        Assert.Equal((64, 32, true), (atlas.Width, atlas.Height, atlas.IsCreated));
        TargetTexture screen = CommonUtils.CreateRenderTexture();
        Assert.Equal((20, 30), (screen.Width, screen.Height));
        TargetTexture.GiveBack(screen);
    }

    [Fact]
    public void The_device_id_can_be_overridden()
    {
        using var host = new HeadlessHost();
        Assert.Equal(Device.Id, DeviceUtils.GetDeviceInfo());
        DeviceUtils.DeviceInfoIdentifier = "bi-7";
        Assert.Equal("bi-7", DeviceUtils.GetDeviceInfo());
    }

    [Theory]
    [InlineData("255,\u30000,0")]
    [InlineData("255,\u00a00,0")]
    public void Any_blank_may_stand_between_the_parts_of_a_colour(string text)
    {
        Assert.True(TypeParser.ParseColorToInt(text, out int color));
        Assert.Equal(0xFF0000FF, (uint)color);
    }
}
