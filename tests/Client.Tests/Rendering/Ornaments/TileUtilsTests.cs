using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using SceneOrnament.TileRenderer;

namespace Client.Tests.Rendering.Ornaments;

public sealed class TileUtilsTests
{
    [Theory]
    [InlineData(25, 2)]
    [InlineData(-9.9f, 0)]
    [InlineData(-15, -1)]
    [InlineData(float.PositiveInfinity, int.MinValue / 10)]
    public void Tile_indices_round_toward_zero(float coordinate, int index) =>
        Assert.Equal(new Int2(index, 3), TileUtils.WorldPosToTileIdx(new(coordinate, 99, 30), 10));

    [Fact]
    public void Corners_run_from_top_left_to_bottom_right()
    {
        using var host = new HeadlessHost(new() { Width = 200, Height = 100 });
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.FieldOfView = 90;
        camera.Transform.Position = new(0, 12, 0);
        AssertNear([new(-5, 22, 5), new(5, 22, 5), new(-5, 2, 5), new(5, 2, 5)], TileUtils.GetCornersByDistance(camera, 5));
        camera.Transform.Angles = new(90, 0, 0);
        AssertNear([new(-20, 2, 10), new(20, 2, 10), new(-20, 2, -10), new(20, 2, -10)], TileUtils.GetCornersByRay(camera, 2));
        AssertNear([new(-10, 0, 30), new(0, 0, 30), new(-10, 0, 20), new(0, 0, 20)], TileUtils.GetCorners(new Int2(-1, 2), 10));
        AssertNear([new(10, 0, 60), new(40, 0, 60), new(10, 0, 20), new(40, 0, 20)], TileUtils.GetCorners(new IntRect(1, 2, 3, 4), 10));
        AssertNear([new(0, 1, 10_000)], [TileUtils.GetPointAtHeight(new(Vector3.UnitY, Vector3.UnitZ), 0)]);
    }

    [Theory]
    [InlineData(1.1f, true)]
    [InlineData(1, false)]
    [InlineData(float.NaN, false)]
    public void Only_points_strictly_inside_every_plane_are_in_the_frustum(float x, bool isInside) =>
        Assert.Equal(isInside, TileUtils.IsPointInFrustum(new(x, 0, 0), [new(Vector3.UnitY, 1), new(Vector3.UnitX, -1)]));

    private static void AssertNear(Vector3[] expected, Vector3[] actual) => Assert.Equal(expected, actual, static (a, b) => Vector3.Distance(a, b) < 0.01f);
}
