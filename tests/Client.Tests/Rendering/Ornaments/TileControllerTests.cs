using Engine.Application;
using Engine.Rendering;
using Engine.Scene;
using SceneOrnament.TileRenderer;
using static Client.Tests.Rendering.Ornaments.OrnamentMap;

namespace Client.Tests.Rendering.Ornaments;

public sealed class TileControllerTests
{
    [Fact]
    public void Camera_height_picks_the_first_band_that_holds_it()
    {
        using var map = new OrnamentMap([At(1, 0)], [At(2, 0)]);
        map.Controller.mLodDataSettings[1].mCameraMinHeight = 50;
        (float Height, float[] Drawn)[] cases = [(99, [1]), (FarHeight, [2]), (TopHeight, []), (0, [1]), (-1, [])];
        foreach (var (height, drawn) in cases)
        {
            map.MoveTo(0, height, 0);
            Assert.Equal(drawn, map.Settle());
        }

        Assert.Same(map.Controller, TileController.Instance);
    }

    [Theory]
    [InlineData(2, 0, 4, 1)]
    [InlineData(12, 0, 3, 2)]
    [InlineData(12, 1, 2, 4)]
    public void The_view_rectangle_ends_before_the_last_column_unless_extended(float height, int extend, int first, int size)
    {
        using var map = new OrnamentMap([]);
        map.Controller.mViewExtend = extend;
        map.MoveTo(45, height, 45);
        map.Settle();
        Assert.Equal(new IntRect(first, first, size, size), map.Near.mViewRect);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(-30, 0)]
    [InlineData(20, 45)]
    public void Ornaments_are_drawn_up_to_the_far_plane_when_the_horizon_is_in_view(float pitch, float bank)
    {
        using var map = new OrnamentMap([.. Enumerable.Range(0, 6400).Select(static i => At(i % 80 * 10 - 400, i / 80 * 10 - 400))]);
        map.Camera.Far = 300;
        map.Camera.Transform.Angles = new(pitch, 30, bank);
        map.Settle();
        HashSet<Vector3> drawn = [.. map.Drawn().Select(static ornament => ornament.Matrix.Position)];
        var frustum = new Plane[6];
        (map.Camera.Projection * map.Camera.View).FrustumPlanes(frustum);
        HashSet<Vector3> seen = [.. map.Near.mRenderNodesDic.Values.Select(static node => node.mPos).Where(place => TileUtils.IsPointInFrustum(place, frustum))];
        Assert.NotEmpty(seen);
        Assert.Subset(drawn, seen);
    }

    [Fact]
    public void The_view_is_evaluated_only_when_the_camera_or_the_window_shape_changes()
    {
        using var map = new OrnamentMap([At(0, 0), At(45, 0), At(75, 0)]);
        Assert.Equal([0], map.Settle());
        map.Controller.mViewExtend = 4;
        Assert.Equal([0], map.Settle());
        map.Camera.Far++;
        Assert.Equal([0, 45], map.Settle());
        map.Host.Resize(400, 128);
        Assert.Equal([0, 45, 75], map.Settle());
    }

    [Fact]
    public void Zooming_an_orthographic_camera_changes_the_view()
    {
        using var map = new OrnamentMap([At(0, 0), At(45, 0)]);
        map.Camera.Orthographic = true;
        Assert.Equal([0], map.Settle());
        map.Camera.HalfHeight = 50;
        Assert.Equal([0, 45], map.Settle());
    }

    [Fact]
    public void A_level_entered_with_the_same_rectangle_still_receives_it()
    {
        using var map = new OrnamentMap([At(1, 0)], [At(2, 0)]);
        map.Controller.mLodDataSettings[1].mTileSize = NearTile;
        map.MoveTo(5, FarHeight - 0.1f, 5);
        Assert.Equal([1], map.Settle());
        map.MoveTo(5, FarHeight, 5);
        Assert.Equal([2], map.Settle());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Init_after_ClearData_maps_the_placements_anew_under_a_still_camera(bool forceUpdate)
    {
        var record = At(1, 2, size: 3);
        record.pos.Y = 50;
        record.rotation = Rotations.FromEuler(new(0, 90, 0));
        using var map = new OrnamentMap([record]);
        map.Controller.Init(1, default, 0);
        map.Controller.Init(5, default, 0);
        Assert.Equal([1], map.Settle());

        map.Controller.ClearData();
        map.Controller.Init(2, new(3, 4), 0);
        if (forceUpdate)
            map.Controller.ForceUpdateOnce();
        map.Settle();
        Assert.Equal([(Cube, Red, Matrix4.Place(new(8, 0, 12), record.rotation, new(6)))], map.Drawn());
        Assert.Equal(new Box(new(8, 0, 12), new(3)), map.Near.mRenderNodesDic[0].mBounds);
        Assert.Equal(2, map.Controller.SceneObject.GetAll<TileLODGroup>().Length);
    }

    [Fact]
    public void Occluders_hide_within_the_tile_of_their_centre_and_are_lifted_by_exact_value()
    {
        using var map = new OrnamentMap([At(12, 0), At(19, 0), At(21, 0)]);
        Box wide = new(new(15, 0, 0), new(30)), touching = new(new(13, 0, 0), new(0.5f)), overEmptyTile = new(new(15, 0, 15), new(30));
        Assert.Equal([12, 19, 21], Change(add: [overEmptyTile]));
        Assert.Equal([19, 21], Change(add: [touching]));
        Assert.Equal([21], Change(add: [wide]));
        Assert.Equal([21], Change(remove: [wide with { Extents = new(30.001f) }]));
        Assert.Equal([12, 21], Change(remove: [touching]));
        Assert.Equal([21], Change(add: [wide], remove: [wide]));
        Assert.Equal([12, 19, 21], Change(remove: [wide]));

        float[] Change(List<Box>? add = null, List<Box>? remove = null)
        {
            map.Controller.AddOccluders(add ?? []);
            map.Controller.RemoveOccluders(remove ?? []);
            return map.Settle();
        }
    }

    [Fact]
    public void Nodes_added_and_removed_later_keep_their_ids_also_while_hidden()
    {
        using var map = new OrnamentMap([At(1, 0), At(12, 0)]);
        List<Box> occluder = [new(new(12, 0, 0), new(1))];
        map.Controller.AddOccluders(occluder);
        Assert.Equal([1], map.Settle());
        map.Near.AddNewNode(Cube, Red, new(3, 0, 0), Quaternion.Identity, Vector3.One, default);
        map.Near.RemoveNode(1);
        map.Near.RemoveNode(99);
        map.Controller.RemoveOccluders(occluder);
        Assert.Equal([1, 3], map.Settle());
        map.Near.RemoveNode(2);
        Assert.Equal([1], map.Settle());
    }

    [Fact]
    public void Frustum_culling_tests_positions_not_bounds()
    {
        using var map = new OrnamentMap([At(19, 0), At(21, 0, size: 8)], [At(101, 0)]);
        map.Controller.mLodDataSettings[0].mFrustumCulling = true;
        map.MoveTo(0.5f, 20, 0);
        Assert.Equal([19], map.Settle());
        // Within the same rectangle of tiles.
        map.MoveTo(2, 20, 0);
        Assert.Equal([19, 21], map.Settle());
        map.MoveTo(0, FarHeight, 0);
        Assert.Equal([101], map.Settle());
        // Another camera takes over.
        map.Controller.mMainCamera = EngineObject.Clone(map.Camera.SceneObject, new(0.5f, 20, 0), map.Camera.Transform.Rotation).Get<Camera>();
        Assert.Equal([19], map.Settle());
    }

    [Fact]
    public void A_missing_resource_collector_is_one_error()
    {
        using var map = new OrnamentMap([At(0, 0)]);
        map.Controller.mOrnamentResData = DataObject.Create<SceneOrnament.OrnamentResData>();
        map.Host.Step(frames: 3);
        Assert.Equal("装饰物资源文件配置丢失！", Assert.Single(map.Host.Entries, IsError).Text);
        Assert.Empty(map.Settle());
    }

    [Theory]
    [InlineData("far", "InvalidDataException")]
    [InlineData("nowhere", "FileNotFoundException: The placement file nowhere")]
    public void A_bad_placement_file_ends_the_start_and_a_later_Init_recovers(string name, string error)
    {
        using var map = new OrnamentMap(FileOf(At(1, 0)), FileOf(At(2, 0), At(3, 0))[..^1]);
        map.Controller.mLodDataSettings[1].mOrnamentDataPath = name;
        map.Host.Step(frames: 3);
        Assert.StartsWith(error, Assert.Single(map.Host.Entries, static entry => entry.Kind == LogKind.Exception).Text);
        Assert.Empty(map.Settle());
        Assert.Null(TileCullingThread.sTileCullingThread);

        map.Controller.mLodDataSettings.RemoveAt(1);
        map.Controller.Init(1, default, 0);
        Assert.Equal([1], map.Settle());
    }

    private static bool IsError(LogEntry entry) => entry.Kind is LogKind.Error or LogKind.Exception;
}
