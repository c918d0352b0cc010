using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;

namespace Client.Tests.Ui;

public sealed class ScreenFittingTests
{
    [Theory]
    [InlineData(1080, 2340, ScreenMatchType.ShowAll, 0)]
    [InlineData(1536, 2048, ScreenMatchType.ShowAll, 1)]
    [InlineData(1536, 2048, ScreenMatchType.Width, 0)]
    [InlineData(1080, 2340, ScreenMatchType.Height, 1)]
    public void The_canvas_matches_width_or_height_by_aspect_ratio(int width, int height, ScreenMatchType type, float match)
    {
        using var host = new HeadlessHost(new HostSettings { Width = 1000, Height = 1000 });
        var canvas = new SceneObject("canvas");
        var fitter = canvas.Add<CanvasFitter>();
        fitter.Reference = new(1080, 1920);
        canvas.Add<CanvasScale>().screenMatchType = type;
        host.Resize(width, height);
        host.Step();
        Assert.Equal(match, fitter.Match);
        fitter.Match = 0.5f;
        host.Step();
        Assert.Equal(0.5f, fitter.Match);
    }

    [Fact]
    public void A_panel_stays_in_the_safe_area()
    {
        using var host = new HeadlessHost();
        var panel = new SceneObject("panel").Add<UiRectangle>();
        panel.SceneObject.Add<FitSafeArea>();
        host.Step();
        Assert.Equal((new Vector2(0, 0.025f), new Vector2(1, 0.975f)), (panel.AnchorMin, panel.AnchorMax));
        Assert.Equal((0, 1080), (FitSafeArea.offsetLX, FitSafeArea.offsetRX));
    }

    [Fact]
    public void A_background_covers_the_screen()
    {
        using var host = new HeadlessHost(new HostSettings { Width = 1080, Height = 2340 });
        var image = new SceneObject("background").Add<TextureImage>();
        image.SceneObject.Active = false;
        image.SceneObject.Add<LoadingAdjust>().bgRawImg = image;
        image.SceneObject.Active = true;
        Assert.Equal((1560, 2340), (image.Rectangle.Rect.Width, image.Rectangle.Rect.Height));
        image.Texture = new Texture(100, 400);
        host.Step();
        Assert.Equal((1080, 4320), (image.Rectangle.Rect.Width, image.Rectangle.Rect.Height));
        image.Texture = new Texture(100, 100);
        host.Step();
        Assert.Equal(4320, image.Rectangle.Rect.Height);
        host.Resize(1080, 1080);
        host.Step();
        Assert.Equal((1920, 1920), (image.Rectangle.Rect.Width, image.Rectangle.Rect.Height));
    }
}
