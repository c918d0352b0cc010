using BenchmarkDotNet.Attributes;

namespace Bench;

/// <summary>A still frame of a <see cref="FeatureScene"/> with 900 static casters.</summary>
[MemoryDiagnoser]
public class RenderFeatureBench
{
    private const int Frames = 20;

    private FeatureScene scene = null!;

    [GlobalSetup]
    public void Start() => scene = new(casters: 900);

    [GlobalCleanup]
    public void End() => scene.Host.Dispose();

    [Benchmark(Baseline = true, OperationsPerInvoke = Frames)]
    public void DirtyShadowCache() => Draw(enableCache: false);

    [Benchmark(OperationsPerInvoke = Frames)]
    public void CleanShadowCache() => Draw(enableCache: true);

    private void Draw(bool enableCache)
    {
        scene.Cache.enableCache = enableCache;
        scene.Draw(Frames);
    }
}
