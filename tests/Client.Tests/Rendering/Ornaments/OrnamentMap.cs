using Client.Tests.Resources;
using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using SceneOrnament;
using SceneOrnament.TileRenderer;

namespace Client.Tests.Rendering.Ornaments;

/// <summary>A client whose package holds the placement files "near" and "far", and a square camera that looks straight down.</summary>
internal sealed class OrnamentMap : IDisposable
{
    public const int Cube = 1, Red = 2, Green = 3, NearTile = 10, FarHeight = 100, TopHeight = 300;

    private readonly GamePackages packages = new();

    public OrnamentMap(OrnamentIndividualityData[] near, OrnamentIndividualityData[]? far = null, bool drawing = false)
        : this(FileOf(near), FileOf(far ?? []), drawing)
    {
    }

    public OrnamentMap(byte[] near, byte[] far, bool drawing = false)
    {
        packages.Add("Main/Assets/BrennAssets/BinaryData/near.bytes", near).Add("Main/Assets/BrennAssets/BinaryData/far.bytes", far);
        packages.Add("Main/bundles.json", """[{ "path": "", "builtIn": true }]""").Build();
        Host = packages.Start(drawing);
        Host.Resize(128, 128);
        Camera = new SceneObject("Camera").Add<Camera>();
        Camera.FieldOfView = 90;
        Camera.Transform.Angles = new(90, 0, 0);
        Camera.Transform.Position = new(0, 20, 0);
        Resources = DataObject.Create<OrnamentResCollector>();
        Resources.ListRes = [BuiltIn.Load<Mesh>("Cube"), Lit(new(1, 0, 0)), Lit(new(0, 1, 0))];
        Controller = AddController();
    }

    public HeadlessHost Host { get; }

    public Camera Camera { get; }

    public OrnamentResCollector Resources { get; }

    public TileController Controller { get; private set; }

    public TileLODGroup Near => Controller.mTileLodGroups[0];

    /// <summary>The enabled level; null when there is none.</summary>
    public TileLODGroup? Level => Controller.mTileLodGroups.SingleOrDefault(static group => group.Enabled);

    public static OrnamentIndividualityData At(float x, float z, int material = Red, float size = 1) =>
        new() { meshID = Cube, matID = material, pos = new(x, 0, z), rotation = Quaternion.Identity, scale = new(size), bounds = new(default, new(0.5f)) };

    public static byte[] FileOf(params OrnamentIndividualityData[] records)
    {
        string path = Path.GetTempFileName();
        OrnamentDataCollector.ListMeshIndividualityData.Clear();
        OrnamentDataCollector.ListMeshIndividualityData.AddRange(records);
        OrnamentDataCollector.Save(path);
        byte[] file = File.ReadAllBytes(path);
        File.Delete(path);
        return file;
    }

    public static Material Lit(Color color)
    {
        var material = new Material(Shader.Find("Stage/Lit")!);
        material.Set("_Color", color);
        return material;
    }

    public TileController AddController()
    {
        Controller = new SceneObject("Ornaments").Add<TileController>();
        Controller.mMainCamera = Camera;
        Controller.mViewExtend = 1;
        Controller.mOrnamentResData = Resources;
        Controller.mLodDataSettings =
        [
            new() { mCameraMaxHeight = FarHeight, mTileSize = NearTile, mOrnamentDataPath = "near.bytes" },
            new() { mCameraMinHeight = FarHeight, mCameraMaxHeight = TopHeight, mTileSize = 40, mOrnamentDataPath = "far" },
        ];
        return Controller;
    }

    public void MoveTo(float x, float height, float z) => Camera.Transform.Position = new(x, height, z);

    /// <summary>Steps until no work is pending and returns the x of every ornament that is then drawn, sorted.</summary>
    public float[] Settle()
    {
        Host.Step();
        Host.WaitUntil(() => Controller.mOccluderAddQueue.Count + Controller.mOccluderRemoveQueue.Count == 0
            && Level is null or { mDirty: false, IsAwaitingResult: false });
        return [.. Drawn().Select(static ornament => ornament.Matrix.Position.X).Order()];
    }

    public IEnumerable<(int Mesh, int Material, Matrix4 Matrix)> Drawn() => (Level?.mInstancingBuffer.mCurrent.Batches ?? [])
        .SelectMany(static batch => batch.Value.Select(matrix => (batch.Key.MeshId, batch.Key.MaterialId, matrix)));

    /// <summary>The colour that the last frame shows at a point of the ground.</summary>
    public Color ColorAt(float x, float z)
    {
        Vector3 seen = (Camera.Projection * Camera.View).Point(new(x, 0, z));
        return Host.Picture().Sample(seen.X / 2 + 0.5f, seen.Y / 2 + 0.5f);
    }

    public void Dispose()
    {
        Host.Dispose();
        packages.Dispose();
    }
}
