using Engine.Hosting;
using Engine.Scene;
using Engine.Text;
using Engine.Ui;

namespace Client.Tests.Foundation;

public sealed class TextTests
{
    [Theory]
    [InlineData("abcdefghij", 5, "abcd...")]
    [InlineData("abcdefghij", 10, "abcdefghij")]
    [InlineData("abcdefghij", 0, "...")]
    public void A_text_that_is_too_wide_is_cut(string value, int fitting, string shown)
    {
        using var host = new HeadlessHost();
        var label = new SceneObject("label").Add<Label>();
        float width = value[..fitting].Sum(c => Font.Default.Advance(c, label.FontSize));
        label.Rectangle.SizeDifference = new(MathF.Ceiling(width), 20);
        ObjectCommon.SetTextWithEllipsis(label, value);
        Assert.Equal(shown, label.Text);
    }
}
