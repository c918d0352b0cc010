using System.Text;
using BenchmarkDotNet.Attributes;
using Builder;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Maths;
using Engine.Native;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;
using varn;

namespace Bench;

/// <summary>1,000 widgets that show 200 pictures of 64 × 64 on one page of the atlas that is filled while the game runs.</summary>
[MemoryDiagnoser]
public class AtlasBench
{
    private const int Widgets = 1000, Pictures = 200;

    private readonly string root = Directory.CreateTempSubdirectory("quon-bench-").FullName.Replace('\\', '/');
    private readonly List<DynamicRawImage> images = [];
    private HeadlessHost host = null!;
    private SceneObject panel = null!;

    [GlobalSetup]
    public void Fill()
    {
        MakeContent();
        Directory.CreateDirectory(root + "/persistent");
        host = new HeadlessHost(new HostSettings { Streaming = root + "/streaming", Persistent = root + "/persistent" });
        NativeSide.Register(PluginTool.PluginName, () => new Plugin(root + "/streaming/"));
        GameVersion.SetClientVersion(new ClientVersion { resVersion = "1.0.0", cfgVersion = "1.0.0" });
        GameVersion.SetUpdateVersion(new UpdateVersion { resVersion = "1.0.0", confVersion = "1.0.0", resDownloadUrl = "http://127.0.0.1:1", confDownloadUrl = "http://127.0.0.1:1" }, GameVersion.EUpdateVersionFrom.REMOTE);
        bool isStarted = false;
        ResourceCore.GetInstance().Initialize(() => isStarted = true);
        host.StepUntil(() => isStarted);

        panel = new SceneObject("canvas");
        panel.Add<Canvas>();
        for (int i = 0; i < Widgets; i++)
        {
            var image = new SceneObject("image", panel.Transform).Add<DynamicRawImage>();
            image.Rectangle.AnchoredPosition = new(i % 40 * 25 - 500, i / 40 * 25 - 300);
            image.Rectangle.SizeDifference = new(24);
            image.SetIcon($"p{i % Pictures}", false, false);
            images.Add(image);
        }

        if (!host.StepUntil(() => images.TrueForAll(image => image.GetAtlasIndex() == 0), 60))
            throw new InvalidOperationException("The pictures have not come.");
    }

    [GlobalCleanup]
    public void End()
    {
        host.Dispose();
        Directory.Delete(root, recursive: true);
    }

    [Benchmark]
    public void AtRest() => host.Step();

    /// <summary>Nothing is loaded or drawn into the atlas again.</summary>
    [Benchmark]
    public void HideAndShow()
    {
        panel.Active = false;
        panel.Active = true;
        host.Step();
    }

    private void MakeContent()
    {
        Directory.CreateDirectory(root + "/content/Main/Assets/BrennAssets/Texture");
        File.WriteAllBytes(root + "/content/Main/bundles.json", Encoding.UTF8.GetBytes("""[{ "path": "", "builtIn": true }]"""));
        using (new HeadlessHost())
        {
            var texture = new Texture(64, 64);
            for (int i = 0; i < Pictures; i++)
            {
                texture.Write(Enumerable.Repeat(new Color32((byte)i, 100, 200), 64 * 64).ToArray());
                File.WriteAllBytes($"{root}/content/Main/Assets/BrennAssets/Texture/p{i}.png", texture.ToPng());
            }
        }

        ContentBuilder.Build(new BuildSettings { Content = root + "/content", Work = root + "/work", Application = root + "/streaming", Version = "1.0.0" });
    }

    /// <summary>Finds what came with the application.</summary>
    private sealed class Plugin(string streaming)
    {
        public bool Init() => true;

        public bool FileExist(string path) => File.Exists(streaming + path);
    }
}
