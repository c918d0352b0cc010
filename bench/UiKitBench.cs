using BenchmarkDotNet.Attributes;
using CustomRichText;
using Engine.Hosting;
using Engine.Maths;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;

namespace Bench;

/// <summary>UI building blocks: tweeners, rich text, formulas and atlas rectangle packing.</summary>
[MemoryDiagnoser]
public class UiKitBench
{
    private readonly ReversePolish formula = new("max(a,b)*2+sin(c)") { variableGetterFunction = static name => name[0] };
    private readonly List<RichText> texts = [];
    private readonly Random random = new(1);
    private HeadlessHost host = null!;

    [GlobalSetup(Target = nameof(Tweeners600Frames))]
    public void StartTweeners()
    {
        host = new HeadlessHost();
        for (int i = 0; i < 1000; i++)
            TweenPosition.Begin(new SceneObject("widget"), 1_000_000, Vector3.One)!.method = EaseFunctions.Ease.QuadOut;
        host.Step(frames: 2);
    }

    [GlobalSetup(Targets = [nameof(RichTextsOneColourChange), nameof(RichTextsNewTexts), nameof(RichTextsAtRest)])]
    public void MakeTexts()
    {
        host = new HeadlessHost();
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        for (int i = 0; i < 300; i++)
        {
            var text = new SceneObject("text", canvas.Transform).Add<RichText>();
            text.Rectangle.SizeDifference = new(500, 100);
            text.Text = $"Number {i}: <quon=0>gem</quon> and <quon={i + 1}#buy#42>a link</quon>, then {new string('x', 60)}";
            texts.Add(text);
        }

        host.Step(frames: 2);
    }

    [GlobalSetup(Targets = [nameof(MillionFormulas), nameof(FillAPage)])]
    public void Open() => host = new HeadlessHost();

    [GlobalCleanup]
    public void End() => host.Dispose();

    [Benchmark]
    public void Tweeners600Frames() => host.Step(frames: 600);

    [Benchmark]
    public void RichTextsAtRest() => host.Step();

    [Benchmark]
    public void RichTextsOneColourChange()
    {
        foreach (RichText text in texts)
            text.Color = text.Color == Color.White ? Color.Black : Color.White;
        host.Step();
    }

    [Benchmark]
    public void RichTextsNewTexts()
    {
        foreach (RichText text in texts)
            text.Text = text.Text[0] == 'N' ? "n" + text.Text[1..] : "N" + text.Text[1..];
        host.Step();
    }

    [Benchmark]
    public double MillionFormulas()
    {
        double sum = 0;
        for (int i = 0; i < 1_000_000; i++)
            sum += formula.Calculate();
        return sum;
    }

    [Benchmark]
    public int FillAPage()
    {
        var packer = new RectanglePacker(256, 256, 1);
        for (int i = 0, misses = 0; misses < 20; i++)
        {
            if (packer.getRectangle(random.Next(4, 81), random.Next(4, 81), i.ToString()) == null)
                misses++;
        }

        return packer.GetRectangleMap().Count;
    }
}
