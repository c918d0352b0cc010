using System.Diagnostics;
using Client.Tests.Resources;
using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;
using Engine.Video;

namespace Client.Tests.Ui;

public sealed class VideoControlTests : IDisposable
{
    private readonly GamePackages packages = new();
    private readonly List<string> calls = [];

    public void Dispose() => packages.Dispose();

    [Fact]
    public void A_video_plays_by_name_and_invokes_its_ready_and_end_callbacks()
    {
        using HeadlessHost host = Begin();
        VideoPlayControl control = Make();
        control.ratio = 20;
        control.PlayVideo("intro.mp4", () => calls.Add("ready"), () => calls.Add("end"));
        Assert.Equal("intro", control.CurLoadResName);
        host.WaitUntil(() => calls.Count == 1);
        Assert.Equal(("ready", 64, 36), (calls[0], control.Texture!.Width, control.Texture.Height));
        Assert.True(control.Texture.Sample(0.5f, 0.5f).R > 0.8f);
        control.SetCallBack(() => calls.Add("again"), () => calls.Add("end"));
        Assert.Equal("again", calls[^1]);
        host.WaitUntil(() => calls[^1] == "end");
        control.PlayVideo("intro", null, null);
        host.WaitUntil(() => control.Texture != null);
        Assert.Equal((-1, 0), (control.videoPlayer!.Frame, control.Texture.Sample(0.5f, 0.5f).R));
        Assert.All(host.Entries, entry => Assert.Equal(LogKind.Info, entry.Kind));

        control.SceneObject.Active = false;
        control.PlayVideo(".mp4", null, null);
        Assert.Equal(".mp4", control.CurLoadResName);
    }

    [Theory]
    [InlineData("broken")]
    [InlineData("missing")]
    public void A_missing_or_damaged_video_still_invokes_both_callbacks(string name)
    {
        using HeadlessHost host = Begin();
        Make().PlayVideo(name, () => calls.Add("ready"), () => calls.Add("end"));
        host.WaitUntil(() => calls.Count == 2);
        Assert.Equal(["ready", "end"], calls);
    }

    [Fact]
    public void The_control_is_black_without_a_video_unless_that_is_switched_off()
    {
        using var host = new HeadlessHost(new HostSettings { Width = 8, Height = 8 }, drawing: true);
        VideoPlayControl control = Make();
        var behind = new SceneObject("white", control.Transform.Parent).Add<TextureImage>();
        behind.Transform.ChildIndex = 0;
        // The black quad must fill the rectangle for any pivot.
        control.Rectangle.SizeDifference = new(8);
        control.Rectangle.Pivot = control.Rectangle.AnchorMin = control.Rectangle.AnchorMax = Vector2.Zero;
        host.Step();
        Assert.Equal(new Color32(0, 0, 0), host.Picture().Read()[^10]);
        control.showBlackIfNoVideo = false;
        control.MarkVerticesDirty();
        host.Step();
        Assert.Equal(new Color32(255, 255, 255), host.Picture().Read()[^10]);
    }

    private static VideoPlayControl Make()
    {
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        var control = new SceneObject("video", canvas.Transform).Add<VideoPlayControl>();
        control.videoPlayer = control.SceneObject.Add<VideoPlayer>();
        return control;
    }

    private HeadlessHost Begin()
    {
        string video = Path.GetTempFileName() + ".mp4";
        using (Process made = Process.Start("ffmpeg",
            ["-v", "error", "-f", "lavfi", "-i", "color=red:size=64x48:rate=10:duration=0.5", "-c:v", "mpeg4", "-q:v", "1", video]))
            made.WaitForExit();
        packages.Add("Main/Assets/BrennAssets/Video/intro.mp4", File.ReadAllBytes(video)).Add("Main/Assets/BrennAssets/Video/broken.mp4", "no film");
        File.Delete(video);
        packages.Add("Main/bundles.json", """[{ "path": "", "builtIn": true }]""").Build();
        return packages.Start(drawing: true);
    }
}
