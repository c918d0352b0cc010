using CustomRichText;
using Engine.Graphics;
using Engine.Hosting;

namespace Client.Tests.Ui.RichText;

public sealed class TagTests
{
    [Theory]
    [InlineData("a<quon=3#buy#42>b\nc</quon>d", "ab\ncd", "3 buy 42 1-3")]
    [InlineData("<quon=3#buy>b</quon><quon=7>cd</quon>", "bcd", "3 buy null 0-0; 7  null 1-2")]
    [InlineData("<quon=3#buy", "<quon=3#buy", "")]
    [InlineData("<quon=><quon=1 <quon=2>a</quon><quon=3>", "<quon=><quon=1 a<quon=3>", "2  null 15-15")]
    [InlineData("<quon=3></quon>", "<quon=3></quon>", "")]
    [InlineData("<quon=3 4>b</quon>", "<quon=3 4>b</quon>", "")]
    public void Links_keep_their_text(string text, string output, string links)
    {
        TagRewriter tags = Read(text, 20);
        Assert.Equal(output, tags.Output);
        Assert.Equal(links, string.Join("; ", tags.Links.Select(link => $"{link.Id} {link.Name} {link.Param ?? "null"} {link.StartIndex}-{link.EndIndex}")));
        Assert.Empty(tags.Sprites);
    }

    [Theory]
    [InlineData("x<quon=0#24#24>gem</quon>", 24, "x<quad size=24 width=1 height=1 />", "0 gem 24x24 at 1")]
    [InlineData("<quon=0#24#24>gem</quon>", 20, "<quad size=20 width=1 height=1 />", "0 gem 20x20 at 0")]
    [InlineData("<quon=0#50#100>gem</quon>", 20, "<quad size=20 width=0.5 height=1 />", "0 gem 10x20 at 0")]
    [InlineData("<quon=-1>ball</quon>", 40, "<quad size=40 width=0.2 height=0.2 />", "1 ball 8x8 at 0")]
    [InlineData("<quon=x>second,gem</quon>", 32, "<quad size=32 width=0.25 height=0.25 />", "1 gem 8x8 at 0")]
    [InlineData("<quon=0>second,gem,more</quon>", 32, "<quad size=32 width=0.25 height=0.25 />", "1 gem 8x8 at 0")]
    [InlineData("<quon=#5>gem</quon>", 32, "<quad size=32 width=0.5 height=0.5 />", "0 gem 16x16 at 0")]
    [InlineData("<quon=0>gem</quon>", 0, "<quad size=0 width=1 height=1 />", "0 gem 0x0 at 0")]
    [InlineData("<quon=0>missing</quon>", 20, "<quad size=20 width=1 height=1 />", "")]
    [InlineData("<quon=0>Second,ball</quon>", 20, "<quad size=20 width=1 height=1 />", "")]
    public void Sprite_tags_become_placeholder_quads(string text, int fontSize, string output, string sprites)
    {
        using var host = new HeadlessHost();
        TagRewriter tags = Read(text, fontSize, Sheets.Make("first", 16, "gem"), Sheets.Make("second", 8, "ball", "gem"));
        Assert.Equal(output, tags.Output);
        Assert.Equal(sprites, string.Join("; ", tags.Sprites.Select(p => $"{p.AtlasIndex} {p.Sprite.Name} {p.Size.X}x{p.Size.Y} at {p.StartIndex}")));
        Assert.Empty(tags.Links);
    }

    private static TagRewriter Read(string text, int fontSize, params SpriteSheet[] atlases)
    {
        var tags = new TagRewriter();
        tags.Read(text, fontSize, atlases);
        return tags;
    }
}
