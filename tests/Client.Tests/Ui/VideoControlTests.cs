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
    private readonly List<string> told = [];

    public void Dispose() => packages.Dispose();

    [Fact]
    public void A_video_plays_by_name_and_ends_black()
    {
        using HeadlessHost host = Begin();
        VideoPlayControl control = Make();
        control.ratio = 20;
        control.PlayVideo("intro.mp4", () => told.Add("ready"), () => told.Add("end"));
        Assert.Equal("intro", control.CurLoadResName);
        host.WaitUntil(() => told.Count == 1);
        Assert.Equal(("ready", 64, 36), (told[0], control.Texture!.Width, control.Texture.Height));
        Assert.True(control.Texture.Sample(0.5f, 0.5f).R > 0.8f);
        control.SetCallBack(() => told.Add("again"), () => told.Add("end"));
        Assert.Equal("again", told[^1]);
        host.WaitUntil(() => told[^1] == "end");
        Assert.All(host.Entries, entry => Assert.Equal(LogKind.Info, entry.Kind));

        control.SceneObject.Active = false;
        control.PlayVideo(".mp4", null, null);
        Assert.Equal(".mp4", control.CurLoadResName);
    }

    [Theory]
    [InlineData("broken")]
    [InlineData("missing")]
    public void Nobody_waits_for_a_video_that_does_not_come(string name)
    {
        using HeadlessHost host = Begin();
        Make().PlayVideo(name, () => told.Add("ready"), () => told.Add("end"));
        host.WaitUntil(() => told.Count == 2);
        Assert.Equal(["ready", "end"], told);
    }

    [Fact]
    public void Black_without_a_video_unless_told_otherwise()
    {
        using var host = new HeadlessHost(new HostSettings { Width = 8, Height = 8 }, drawing: true);
        VideoPlayControl control = Make();
        var behind = new SceneObject("white", control.Transform.Parent).Add<TextureImage>();
        behind.Transform.ChildIndex = 0;
        // Wherever its pivot is.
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
        string film = Path.GetTempFileName() + ".mp4";
        using (Process made = Process.Start("ffmpeg", ["-v", "error", "-f", "lavfi", "-i", "color=red:size=64x48:rate=10:duration=0.5", "-c:v", "mpeg4", "-q:v", "1", film]))
            made.WaitForExit();
        packages.Add("Main/Assets/BrennAssets/Video/intro.mp4", File.ReadAllBytes(film)).Add("Main/Assets/BrennAssets/Video/broken.mp4", "no film");
        File.Delete(film);
        packages.Add("Main/bundles.json", """[{ "path": "", "builtIn": true }]""").Build();
        return packages.Start();
    }
}
