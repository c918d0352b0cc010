using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

namespace SceneOrnament.TileRenderer;

/// <summary>
/// Draws a map's ornaments from placement files: picks the level of detail by camera height and hands it the visible tiles.
/// Use one at a time.
/// </summary>
public sealed class TileController : StageBehaviour
{
    private const int NoLevel = -1;

    /// <summary>For authoring tools; not read by the client.</summary>
    public bool mEditorDebug;
    public Camera? mMainCamera;

    /// <summary>Tiles added around the visible rectangle. With 0, its last column and row are left out.</summary>
    public int mViewExtend;

    /// <summary>Height of the plane onto which the view is projected.</summary>
    public float mTerrainHeight;

    /// <summary>Added to a placement's x and z before <see cref="mMapScale"/> is applied.</summary>
    public Vector2 mMapBias;
    public float mMapScale = 1;

    /// <summary>Must be an <see cref="OrnamentResCollector"/>.</summary>
    public DataObject? mOrnamentResData;

    /// <summary>The first level whose height band holds the camera is drawn.</summary>
    public List<LodData> mLodDataSettings = [];

    /// <summary>One per entry of <see cref="mLodDataSettings"/> once the set-up has run.</summary>
    public readonly List<TileLODGroup> mTileLodGroups = [];

    internal readonly List<Box> mOccluderAddQueue = [], mOccluderRemoveQueue = [];
    internal int mCurrentLodGroupIdx = NoLevel;
    internal bool mInited;
    internal IntRect mCurrentViewGrids;

    private View lastView;

    // The number of boxes at the head of the add queue that a running culling pass has held back.
    private int deferredAdds;

    /// <summary>The controller that started last; null once it is destroyed.</summary>
    public static TileController? Instance { get; private set; }

    private TileLODGroup? CurrentGroup => mCurrentLodGroupIdx == NoLevel ? null : mTileLodGroups[mCurrentLodGroupIdx];

    /// <summary>Builds the levels with new map values. Does nothing while they are built: call <see cref="ClearData"/> first.</summary>
    /// <exception cref="FileNotFoundException">A placement file is not in the default package.</exception>
    /// <exception cref="InvalidDataException">A placement file is truncated, or a tile size is not positive.</exception>
    public void Init(float globalScale, Vector2 globalBias, float globalTerrainHeight)
    {
        if (mInited)
            return;
        mMapBias = globalBias;
        mMapScale = globalScale;
        mTerrainHeight = globalTerrainHeight;
        SetupData();
        // After a start that failed, there is no worker yet.
        if (Instance == this)
            TileCullingThread.Start();
    }

    /// <summary>Destroys the levels. Queued occluders stay queued; those already applied are forgotten.</summary>
    public void ClearData()
    {
        foreach (TileLODGroup group in mTileLodGroups)
            Destroy(group);
        mTileLodGroups.Clear();
        mCurrentLodGroupIdx = NoLevel;
        mInited = false;
    }

    /// <summary>Hides the ornaments that touch the boxes, in a later frame. Each box affects only the tile that holds its centre.</summary>
    public void AddOccluders(List<Box> boundsInWorldSpace) => mOccluderAddQueue.AddRange(boundsInWorldSpace);

    /// <summary>Lifts occluders, matched by exact value, in a later frame. Within one frame, removals are applied before additions.</summary>
    public void RemoveOccluders(List<Box> boundsInWorldSpace)
    {
        mOccluderRemoveQueue.AddRange(boundsInWorldSpace);
        // Removals are applied first, so cancel a matching addition still queued from an earlier frame: it would never be lifted.
        for (int i = deferredAdds - 1; i >= 0; i--)
        {
            if (!boundsInWorldSpace.Contains(mOccluderAddQueue[i]))
                continue;
            mOccluderAddQueue.RemoveAt(i);
            deferredAdds--;
        }
    }

    /// <summary>Applies queued occluders and, if the camera has changed, updates the level and its visible tiles. Runs every frame.</summary>
    public void UpdateOnce()
    {
        ApplyOccluders();
        if (mMainCamera == null || CurrentGroup is not null && lastView == new View(mMainCamera, CurrentGroup))
            return;
        TileLODGroup? group = ChooseLevel(mMainCamera);
        lastView = new(mMainCamera, group);
        if (group is null)
            return;

        group.mCamera = mMainCamera;
        IntRect rect = CalcViewGrids(mMainCamera, group.mTileSize);
        // Another level, or one that was just built, can have an equal rectangle without having received it.
        // With frustum culling, a move within the rectangle brings other ornaments into view.
        if (rect == mCurrentViewGrids && rect == group.mViewRect && !group.mFrustumCulling)
            return;
        mCurrentViewGrids = rect;
        group.mViewRect = rect;
        group.mDirty = true;
    }

    /// <summary>Chooses the level, culls its visible tiles on the main thread and draws them for this frame only.</summary>
    public void ForceUpdateOnce()
    {
        if (mMainCamera != null && ChooseLevel(mMainCamera) is { } group)
            group.ForceUpdateOnce(CalcViewGrids(mMainCamera, group.mTileSize));
    }

    protected override void OnStarted()
    {
        Instance = this;
        SetupData();
        TileCullingThread.Start();
    }

    protected override void OnFrame()
    {
        if (mInited && mMainCamera != null)
            UpdateOnce();
    }

    protected override void OnQuitting() => TileCullingThread.Stop();

    protected override void OnDestroyed()
    {
        // A successor can start between the call of Destroy and this hook; it needs the worker.
        if (ReferenceEquals(Instance, this))
        {
            TileCullingThread.Stop();
            Instance = null;
        }

        ClearData();
    }

    private void SetupData()
    {
        ClearData();
        if (mOrnamentResData.OrNull() is OrnamentResCollector resources)
        {
            foreach (LodData level in mLodDataSettings)
                AddLevel(level, resources);
        }
        else
        {
            Log.Error("装饰物资源文件配置丢失！", this);
        }

        mInited = true;
    }

    private void AddLevel(LodData level, OrnamentResCollector resources)
    {
        string name = level.mOrnamentDataPath;
        if (level.mTileSize <= 0)
            throw new InvalidDataException($"The tile size of the level {name} is {level.mTileSize}; it must be positive.");
        OrnamentDataCollector.Read(HotfixManager.GetBinaryFilePath(name) ?? throw new FileNotFoundException($"The placement file {name} cannot be loaded."));

        var group = SceneObject.Add<TileLODGroup>();
        mTileLodGroups.Add(group);
        group.Enabled = false;
        group.mTileSize = level.mTileSize;
        group.mFrustumCulling = level.mFrustumCulling;
        foreach (EngineObject? resource in resources.ListRes)
        {
            if (resource is Mesh mesh)
                group.AddMesh(resources.GetID(mesh), mesh);
            else if (resource is Material material)
                group.AddMaterial(resources.GetID(material), material);
        }

        foreach (OrnamentIndividualityData record in OrnamentDataCollector.ListMeshIndividualityData)
        {
            var position = new Vector3((record.pos.X + mMapBias.X) * mMapScale, 0, (record.pos.Z + mMapBias.Y) * mMapScale);
            record.bounds = new(position, record.scale * record.bounds.Extents * mMapScale);
            group.AddNewNode(record.meshID, record.matID, position, record.rotation, record.scale * mMapScale, record.bounds);
        }
    }

    private void ApplyOccluders()
    {
        if (mOccluderAddQueue.Count + mOccluderRemoveQueue.Count == 0)
            return;
        if (mTileLodGroups.Exists(static group => group.IsCulling))
        {
            deferredAdds = mOccluderAddQueue.Count;
            return;
        }

        foreach (TileLODGroup group in mTileLodGroups)
        {
            group.RecoverNodesByOccluders(mOccluderRemoveQueue);
            group.RemoveNodesByOccluders(mOccluderAddQueue);
        }

        mOccluderRemoveQueue.Clear();
        mOccluderAddQueue.Clear();
        deferredAdds = 0;
    }

    /// <summary>Enables only the level for the camera's height and returns it; null when there is none.</summary>
    private TileLODGroup? ChooseLevel(Camera camera)
    {
        float height = camera.Transform.Position.Y;
        mCurrentLodGroupIdx = NoLevel;
        for (int i = 0; i < mTileLodGroups.Count; i++)
        {
            if (mCurrentLodGroupIdx == NoLevel && i < mLodDataSettings.Count && mLodDataSettings[i].Contains(height))
                mCurrentLodGroupIdx = i;
            mTileLodGroups[i].Enabled = i == mCurrentLodGroupIdx;
        }

        return CurrentGroup;
    }

    private IntRect CalcViewGrids(Camera camera, int tileSize)
    {
        (Vector3 min, Vector3 max) = TileUtils.GetGroundInView(camera, mTerrainHeight);
        Int2 first = TileUtils.WorldPosToTileIdx(min, tileSize), last = TileUtils.WorldPosToTileIdx(max, tileSize);
        return new(
            first.X - mViewExtend,
            first.Y - mViewExtend,
            Math.Max(1, last.X - first.X + 2 * mViewExtend),
            Math.Max(1, last.Y - first.Y + 2 * mViewExtend));
    }

    /// <summary>One level of detail.</summary>
    [Stored]
    public sealed class LodData
    {
        /// <summary>The band of camera heights; the maximum is exclusive.</summary>
        public int mCameraMinHeight, mCameraMaxHeight;
        public int mTileSize;
        public bool mFrustumCulling;

        /// <summary>The name of the placement file, a raw file of the default package. It is cut at its first dot.</summary>
        public string mOrnamentDataPath = "";

        internal bool Contains(float height) => mCameraMinHeight <= height && height < mCameraMaxHeight;
    }

    /// <summary>What the last evaluation depended on. It includes the level, which <see cref="ForceUpdateOnce"/> can change in between.</summary>
    private readonly record struct View(Vector3 Position, Quaternion Rotation, Matrix4 Projection, TileLODGroup? Level)
    {
        public View(Camera camera, TileLODGroup? level)
            : this(camera.Transform.Position, camera.Transform.Rotation, camera.Projection, level)
        {
        }
    }
}
