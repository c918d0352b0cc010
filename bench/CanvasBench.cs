/*
 * Measures a canvas frame when nothing, one label or all labels changed. Fill builds the widgets
 * once, and the benchmarks share a turn counter that picks the next text.
 */
using BenchmarkDotNet.Attributes;
using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;

namespace Bench;

/// <summary>Layout and mesh building for a canvas of 500 labels and 500 images, without rendering.</summary>
[MemoryDiagnoser]
public class CanvasBench
{
    private static readonly string[] texts = ["12345 金币", "67890 金币", "24680 金币"];

    private readonly List<Label> labels = [];
    private HeadlessHost host = null!;
    private int turn;

    [GlobalSetup]
    public void Fill()
    {
        host = new HeadlessHost();
        var canvas = new SceneObject("canvas").Add<Canvas>();
        for (int i = 0; i < 500; i++)
        {
            var image = new SceneObject("image", canvas.Transform).Add<TextureImage>();
            // Places 20 widgets per row in 25 rows, x from -500 to 450 and y from -500 to 460.
            image.Rectangle.AnchoredPosition = new(i % 20 * 50 - 500, i / 20 * 40 - 500);
            image.Rectangle.SizeDifference = new(48, 38);
            var label = new SceneObject("label", canvas.Transform).Add<Label>();
            label.Rectangle.AnchoredPosition = image.Rectangle.AnchoredPosition;
            label.Rectangle.SizeDifference = image.Rectangle.SizeDifference;
            label.Text = texts[0];
            labels.Add(label);
        }

        host.Step(frames: 2);
    }

    [GlobalCleanup]
    public void End() => host.Dispose();

    [Benchmark]
    public void IdleFrame() => host.Step();

    [Benchmark]
    public void OneTextChanges()
    {
        // Advancing the turn first makes the new text differ from the previous one: labels start
        // with text 0, so the first call sets text 1.
        labels[250].Text = texts[++turn % 3];
        host.Step();
    }

    [Benchmark]
    public void AllTextsChange()
    {
        turn++;
        foreach (Label label in labels)
            label.Text = texts[turn % 3];
        host.Step();
    }
}
