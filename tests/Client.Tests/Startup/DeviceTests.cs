using Client.Tests.Platform;
using Engine.Application;
using Engine.Scene;
using Engine.Ui;

namespace Client.Tests.Startup;

public sealed class DeviceTests : SdkFixture
{
    [Theory]
    [InlineData(1080, 2400, 1080, 2400)]
    [InlineData(720, 1600, 720, 1600)]
    [InlineData(1440, 2560, 1080, 1920)]
    [InlineData(2048, 1536, 2048, 1536)]
    [InlineData(1170, 2532, 1080, 2337)]
    [InlineData(3840, 2160, 3413, 1920)]
    public void The_render_resolution_covers_the_target_size_within_the_screen(int width, int height, int drawnWidth, int drawnHeight)
    {
        Host.Resize(width, height);
        BaseUtil.SetResolution();
        Assert.Equal((drawnWidth, drawnHeight), (Screen.Width, Screen.Height));
    }

    [Theory]
    [InlineData("""{"kx_device_id":"dev1","packageName":"p","appVersion":7}""", "dev1", "p", "7")]
    [InlineData("", null, null, null)]
    [InlineData("[]", null, null, null)]
    public void The_analytics_identity_comes_from_the_sdk_with_fallbacks(string answer, string? device, string? package, string? version)
    {
        Sdk.Answers["getSyncBaseAttributes"] = answer;
        DeviceInfo.InitBIDeviceInfo();
        Assert.Equal(device ?? Device.Id, DeviceInfo.BI_DeviceId);
        Assert.Equal(DeviceInfo.BI_DeviceId, DeviceUtils.GetDeviceInfo());
        Assert.Equal((package ?? App.Identifier, version ?? App.Version, "Android"),
            (DeviceInfo.BI_PackageName, DeviceInfo.BI_AppVersion, DeviceInfo.BI_Platform));
    }

    [Fact]
    public void A_full_screen_panel_stays_below_the_notch_and_notifies_the_game()
    {
        NativeRecorder tools = NativeRecorder.Register<INativeTools>("com.open.sdk.tools.AndroidPluginTools");
        tools.Answers["getOffsetSafeArea"] = 90;
        Host.Resize(1080, 2400);
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        canvas.SceneObject.Add<CanvasFitter>();
        var calls = new List<string>();
        UIAdapter.AddFullScreenUIAction = name => calls.Add("over " + name);
        UIAdapter.DelFullScreenUIAction = name => calls.Add("gone " + name);

        var holder = new SceneObject("Panel", canvas.Transform) { Active = false };
        var panel = holder.Add<UIAdapter>();
        panel.rect = holder.Add<UiRectangle>();
        (panel.rect.AnchorMin, panel.rect.AnchorMax) = (Vector2.Zero, Vector2.One);
        panel.isHide3dCamera = true;
        holder.Active = true;
        Assert.Equal(new Vector2(0, -90), panel.rect.EdgeMax);
        Assert.Equal(2310, panel.rect.Rect.Height, 2f);

        var bars = new SceneObject("Bars", canvas.Transform) { Active = false };
        var background = bars.Add<UIAdapterBlackBg>();
        background.topImg = new SceneObject("Top", bars.Transform).Add<SpriteImage>();
        background.bottomImg = new SceneObject("Bottom", bars.Transform).Add<SpriteImage>();
        bars.Active = true;
        Assert.Equal((90, 90, 0), (UIAdapterBlackBg.s_topHeight, background.topImg.Rectangle.Rect.Height, background.bottomImg.Rectangle.Rect.Height));
        holder.Active = false;
        Assert.Equal(["over Panel", "gone Panel"], calls);
    }

    [Fact]
    public void ClearAppCache_deletes_downloads_and_preferences_and_restarts()
    {
        Directory.CreateDirectory(Folders.Persistent + "/Sandbox/CacheFiles");
        Directory.CreateDirectory(Folders.Temporary + "/Download");
        Preferences.SetInt("k", 1);
        CommonSDKUtil.ClearAppCache();
        Assert.False(Directory.Exists(Folders.Persistent + "/Sandbox"));
        Assert.False(Directory.Exists(Folders.Temporary + "/Download"));
        Assert.False(Preferences.Has("k"));
        Assert.True(Host.QuitAsked);
    }
}
