using Engine.Hosting;
using Engine.Text;

namespace Engine.Tests.Text;

public sealed class PunctuationTests
{
    [Theory]
    [InlineData("Loading…", "")]
    [InlineData("“It’s done” — he said…", "")]
    [InlineData("加载中……", "……")]
    [InlineData("“你好”，他说", "“”")]
    [InlineData("点击“Don’t”按钮", "“”")]
    [InlineData("小明 joined…", "")]
    [InlineData("…好", "…")]
    [InlineData("…", "")]
    public void Quotes_dashes_and_ellipses_follow_the_text_around_them(string text, string chinese)
    {
        var punctuation = new ChinesePunctuation();
        punctuation.Read(text);
        Assert.Equal(chinese, string.Concat(text.Where((_, i) => punctuation.IsChinese(i))));
    }

    [Fact]
    public void An_ellipsis_lies_on_the_baseline_in_English_and_at_half_height_in_Chinese()
    {
        using var host = new HeadlessHost();
        Assert.InRange(TopOf("Wait…"), -18, -12);
        Assert.InRange(TopOf("等…"), -12, -6);

        static float TopOf(string text)
        {
            var generator = new TextGenerator();
            generator.Generate(text, new TextSettings { Size = 20, Pivot = new(0, 1) }, new(500, 100));
            return generator.Vertices[^4].Position.Y;
        }
    }

    [Fact]
    public void A_missing_font_file_is_reported_once_and_replaced()
    {
        using var host = new HeadlessHost();
        var fonts = new FontLibrary("/nowhere");
        for (int i = 0; i < 3; i++)
            fonts.Layout.Break("text", new TextSettings { Size = 20 }, 100);
        Assert.Contains("/nowhere", Assert.Single(host.Entries).Text);
        Assert.True(fonts.Layout.Units[0].Width > 0);
        Assert.False(FontFace.Empty.Has('t'));
    }
}
