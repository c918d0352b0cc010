using BenchmarkDotNet.Attributes;
using Engine.Graphics;
using Engine.Maths;
using Engine.Scene;
using SceneOrnament;
using SceneOrnament.TileRenderer;

namespace Bench;

/// <summary>100,000 ornaments in 50 pairs of mesh and material, all in view, in a <see cref="FeatureScene"/>.</summary>
[MemoryDiagnoser]
public class OrnamentBench
{
    private const int Ornaments = 100_000, Meshes = 10, Materials = 5, TileSize = 4, Frames = 20;

    private FeatureScene scene = null!;
    private TileLODGroup level = null!;
    private volatile bool keepsCulling;

    [GlobalSetup(Target = nameof(StillFrame))]
    public void StartDrawing()
    {
        scene = new(casters: 10);
        int callsWithout = scene.Host.DrawCalls;
        AddOrnaments();
        scene.Draw(Frames);

        // 0 bytes also means that no texture is made. The diagnoser's figure is no proof: it counts the harness's threads too.
        long before = GC.GetAllocatedBytesForCurrentThread();
        scene.Draw(Frames);
        var measured = (GC.GetAllocatedBytesForCurrentThread() - before, scene.Host.UploadedMatrices, scene.Host.DrawCalls - callsWithout);
        if (measured != (0, Ornaments, Meshes * Materials))
            throw new InvalidOperationException($"Expected 0 bytes, one upload per matrix and one draw call per pair, but got {measured}.");
    }

    /// <summary>The camera is off: software OpenGL would spend a thousand times as long on the main thread as the client does.</summary>
    [GlobalSetup(Targets = [nameof(MainThreadIdle), nameof(ViewChangeToFlip)])]
    public void Start()
    {
        scene = new(casters: 10);
        scene.Camera.Enabled = false;
        AddOrnaments();
    }

    /// <summary>Keeps the culling thread busy with the level's tiles. Its results are never swapped in.</summary>
    [GlobalSetup(Target = nameof(MainThreadWhileCulling))]
    public void StartCulling()
    {
        Start();
        var request = new CullingRequest
        {
            mViewRect = level.mViewRect,
            mTilesReadOnly = level.mTilesDic,
            mNodesReadOnly = level.mRenderNodesDic,
            mBufferWriteOnly = new(),
        };
        request.mCallBack = () =>
        {
            if (!keepsCulling)
                return;
            request.mBufferWriteOnly.Clear();
            TileCullingThread.Request(request);
            TileCullingThread.sEventLock.Set();
        };
        keepsCulling = true;
        request.mCallBack();
    }

    [GlobalCleanup]
    public void End()
    {
        keepsCulling = false;
        scene.Host.Dispose();
    }

    [Benchmark(Baseline = true)]
    public void MainThreadIdle() => scene.Host.Step();

    [Benchmark]
    public void MainThreadWhileCulling() => scene.Host.Step();

    /// <summary>The time from a camera move until all ornaments are culled and their matrices uploaded, at an uncapped frame rate.</summary>
    [Benchmark]
    public void ViewChangeToFlip()
    {
        Transform camera = scene.Camera.Transform;
        camera.Position = camera.Position with { X = TileSize - camera.Position.X };
        StepUntilFlipped();
    }

    [Benchmark(OperationsPerInvoke = Frames)]
    public void StillFrame() => scene.Draw(Frames);

    private void AddOrnaments()
    {
        var controller = new SceneObject("Ornaments").Add<TileController>();
        controller.mMainCamera = scene.Camera;
        controller.mViewExtend = 2;
        controller.mOrnamentResData = DataObject.Create<OrnamentResCollector>();
        scene.Host.Step();

        // Filled by hand, since there is no package to read a placement file from.
        level = controller.SceneObject.Add<TileLODGroup>();
        level.mTileSize = TileSize;
        controller.mTileLodGroups.Add(level);
        controller.mLodDataSettings.Add(new() { mCameraMaxHeight = 1000, mTileSize = TileSize });
        for (int id = 0; id < Meshes; id++)
            level.AddMesh(id, new() { Positions = [default, Vector3.UnitY, Vector3.UnitX], Triangles = [0, 1, 2] });
        for (int id = 0; id < Materials; id++)
            level.AddMaterial(id, new(Shader.Find("Stage/Lit")!));
        var random = new Random(1);
        for (int i = 0; i < Ornaments; i++)
        {
            var position = new Vector3(random.NextSingle() * 80 - 40, 0, random.NextSingle() * 60 - 20);
            level.AddNewNode(i % Meshes, i / Meshes % Materials, position, Quaternion.Identity, new(0.1f), new Box(position, new(0.1f)));
        }

        StepUntilFlipped();
    }

    private void StepUntilFlipped()
    {
        // Freeze game time, or the spare instance buffers would expire during these thousands of frames.
        do
            scene.Host.Step(seconds: 0);
        while (level.mDirty || level.IsAwaitingResult);
    }
}
