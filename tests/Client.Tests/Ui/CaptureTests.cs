using Engine.Application;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;
using Shading.ImageEffects;

namespace Client.Tests.Ui;

public sealed class CaptureTests
{
    [Fact]
    public void The_blur_effect_shows_a_snapshot_of_the_chosen_camera()
    {
        using var host = new HeadlessHost(drawing: true);
        Camera camera = MakeCamera(new(1, 0, 0));
        List<bool> shown = [];
        GaussBlurEffect.EnableAction = shown.Add;
        // On a canvas that this camera draws, neither the image nor the rest of a dialog that opens may hide what is behind it.
        var canvas = new SceneObject("canvas").Add<Canvas>();
        canvas.Camera = camera;
        var image = new SceneObject("background", canvas.Transform).Add<TextureImage>();
        image.Rectangle.SizeDifference = new(1080, 1920);
        host.Step();
        new SceneObject("card", canvas.Transform).Add<TextureImage>().Rectangle.SizeDifference = new(500);
        var blur = image.SceneObject.Add<GaussBlurEffect>();
        Assert.Equal((720, 1280), (image.Texture!.Width, image.Texture.Height));
        Assert.Equal(new Color32(255, 0, 0), image.Texture.Read()[720 * 640 + 360] with { A = 255 });
        Assert.Empty(shown);

        blur.gaussMater = new Material(Shader.Find("Hidden/GaussianBlur")!);
        blur.GaussEffect(true);
        blur.Enabled = false;
        Assert.Equal([true, false], shown);

        Camera other = MakeCamera(new(0, 0, 1));
        other.Enabled = false;
        ScreenShotter.SetActualCamera(other, set: true);
        ScreenShotter.SetActualCamera(camera, set: false);
        blur.CaptureScreen();
        Assert.Equal(255, image.Texture.Read()[0].B);
        Assert.True(other.Target == null);
    }

    [Fact]
    public void An_image_never_shows_the_snapshot_that_another_one_took_later()
    {
        using var host = new HeadlessHost(drawing: true);
        MakeCamera(new(1, 0, 0));
        TextureImage first = new SceneObject("first").Add<TextureImage>(), second = new SceneObject("second").Add<TextureImage>();
        var shot = first.SceneObject.Add<ScreenShotter>();
        shot.CaptureScreen();
        shot.Release();
        second.SceneObject.Add<ScreenShotter>().CaptureScreen();
        Assert.NotNull(second.Texture);
        Assert.NotSame(second.Texture, first.Texture);
    }

    [Fact]
    public void A_flash_rises_falls_and_ends()
    {
        using var host = new HeadlessHost(new HostSettings { Width = 4, Height = 4 }, drawing: true);
        Camera camera = MakeCamera(new(0.25f, 0.25f, 0.25f));
        var flash = camera.SceneObject.Add<Flashscale>();
        flash.times = 2;
        flash.oneLifeTime = 0.2f;
        flash.isCloseFinish = true;
        List<float> seen = [];
        for (int i = 0; i < 40 && flash.Enabled; i++)
        {
            host.Step(0.05f);
            seen.Add(MathF.Round(flash.curBrightness, 2));
            if (i == 2)
                Assert.InRange(host.Picture().Read()[0].R, 126, 129);
        }

        // Each change of direction shows the normal brightness for one frame.
        Assert.Equal([1, 1.5f, 2, 1, 2, 1.5f, 1, 1, 1, 1.5f, 2, 1, 2, 1.5f, 1, 1], seen);
        flash.play();
        Assert.True(flash.Enabled);
        flash.isPingDong = false;
        flash.brightness = 3;
        host.Step();
        Assert.InRange(host.Picture().Read()[0].R, 190, 193);
    }

    [Fact]
    public void Each_debug_button_saves_a_screenshot()
    {
        using var host = new HeadlessHost(new HostSettings { Width = 1100, Height = 800 }, drawing: true);
        MakeCamera(new(0, 1, 0));
        var panel = new SceneObject("panel").Add<CaptureUtil>();
        Camera other = MakeCamera(new(0, 0, 1));
        other.Enabled = false;
        panel.CameraTrans = other.Transform;
        host.Step();
        string folder = Folders.Program + "/ScreenShot/";
        for (int button = 0; button < 3; button++)
        {
            host.MoveMouse(new(20, 800 - 15 - 30 * button));
            host.PressMouse();
            host.Step();
            host.ReleaseMouse();
            host.Step(frames: 2);
            Texture? screenshot = Texture.Decode(File.ReadAllBytes($"{folder}ScreenShot{button + 1}.png"));
            Assert.Equal(button == 0 ? (1100, 800) : (1024, 768), (screenshot!.Width, screenshot.Height));
            Assert.Equal(button == 2 ? new Color32(0, 0, 255) : new Color32(0, 255, 0), screenshot.Read()[0]);
        }
    }

    private static Camera MakeCamera(Color background)
    {
        var camera = new SceneObject("camera") { Tag = "MainCamera" }.Add<Camera>();
        camera.Background = background;
        camera.ClearsColor = true;
        return camera;
    }
}
