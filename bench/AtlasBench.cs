/*
 * Measures a frame of a canvas full of atlas images, both unchanged and after its panel was
 * switched off and on. Fill installs generated PNG files, creates the widgets and steps the host
 * until all images are loaded, so the benchmarks start from a settled panel.
 */
using BenchmarkDotNet.Attributes;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Maths;
using Engine.Scene;
using Engine.Ui;

namespace Bench;

/// <summary>1,000 widgets that show 200 images of 64 × 64 pixels from one page of the dynamic atlas.</summary>
[MemoryDiagnoser]
public class AtlasBench
{
    private const int Widgets = 1000, Images = 200;

    private readonly List<DynamicRawImage> images = [];
    private InstalledClient client = null!;
    private HeadlessHost host = null!;
    private SceneObject panel = null!;

    [GlobalSetup]
    public void Fill()
    {
        client = new InstalledClient(MakeContent());
        host = client.Host;

        panel = new SceneObject("canvas");
        panel.Add<Canvas>();
        for (int i = 0; i < Widgets; i++)
        {
            var image = new SceneObject("image", panel.Transform).Add<DynamicRawImage>();
            // Integer division makes rows of 40: widget 41 lands at x -475, y -275. The pitch of
            // 25 leaves a gap of 1 between widgets of 24.
            image.Rectangle.AnchoredPosition = new(i % 40 * 25 - 500, i / 40 * 25 - 300);
            image.Rectangle.SizeDifference = new(24);
            image.SetIcon($"p{i % Images}", isGray: false, syn: false);
            images.Add(image);
        }

        // Index 0 for all images shows that they share one page. Otherwise setup fails instead of
        // timing a half-loaded panel.
        if (!host.StepUntil(() => images.TrueForAll(image => image.GetAtlasIndex() == 0), 60))
            throw new InvalidOperationException("The images did not load.");
    }

    [GlobalCleanup]
    public void End() => client.Dispose();

    [Benchmark]
    public void AtRest() => host.Step();

    /// <summary>Toggles the panel, which must neither reload images nor redraw the atlas.</summary>
    [Benchmark]
    public void HideAndShow()
    {
        panel.Active = false;
        panel.Active = true;
        host.Step();
    }

    private static List<(string Path, byte[] Content)> MakeContent()
    {
        List<(string, byte[])> files = [("Main/bundles.json", """[{ "path": "", "builtIn": true }]"""u8.ToArray())];
        using var host = new HeadlessHost();
        var texture = new Texture(64, 64);
        for (int i = 0; i < Images; i++)
        {
            // The index as red value gives each image its own colour, which works for up to 256
            // images.
            texture.Write(Enumerable.Repeat(new Color32((byte)i, 100, 200), 64 * 64).ToArray());
            files.Add(($"Main/Assets/BrennAssets/Texture/p{i}.png", texture.ToPng()));
        }

        return files;
    }
}
