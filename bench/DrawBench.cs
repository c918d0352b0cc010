using BenchmarkDotNet.Attributes;
using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;

namespace Bench;

/// <summary>The CPU cost of rendering a frame. The render target is tiny, so GPU time is negligible.</summary>
[MemoryDiagnoser]
public class DrawBench
{
    private const int Objects = 1000;

    private HeadlessHost host = null!;

    [GlobalSetup(Target = nameof(EqualObjects))]
    public void FillEqual() => Fill(materials: 1);

    [GlobalSetup(Target = nameof(DifferentObjects))]
    public void FillDifferent() => Fill(Objects);

    [GlobalCleanup]
    public void End() => host.Dispose();

    /// <summary>1,000 objects of one mesh and material.</summary>
    [Benchmark]
    public void EqualObjects() => host.Step();

    /// <summary>1,000 objects, each with a material of its own.</summary>
    [Benchmark]
    public void DifferentObjects() => host.Step();

    private void Fill(int materials)
    {
        host = new HeadlessHost(new() { Width = 16, Height = 16 }, drawing: true);
        new SceneObject("camera").Add<Camera>().Transform.Position = new(0, 0, -60);
        Material[] all = [.. Enumerable.Range(0, materials).Select(_ => new Material(Shader.Find("Stage/Lit")!))];
        for (int i = 0; i < Objects; i++)
        {
            var drawn = new SceneObject("o").Add<DrawnMesh>();
            (drawn.Mesh, drawn.SharedMaterial) = (BuiltIn.Load<Mesh>("Quad"), all[i % materials]);
            drawn.Transform.Position = new(i % 40 - 20, i / 40 - 12, 0);
        }
    }
}
