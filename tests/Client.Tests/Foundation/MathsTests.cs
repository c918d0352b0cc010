using Engine.Hosting;
using Engine.Physics;
using Engine.Scene;

namespace Client.Tests.Foundation;

public sealed class MathsTests
{
    [Theory]
    [InlineData(-30, 330)]
    [InlineData(725, 5)]
    [InlineData(360, 0)]
    [InlineData(-1e-8f, 0)]
    [InlineData(3.6e30f, 0, 360)]
    [InlineData(float.PositiveInfinity, float.NaN)]
    public void Angles_wrap_to_below_360_degrees(float angle, float expected, float tolerance = 0) =>
        Assert.True(MathfUtils.RegularAngle(angle) is var regular
            && (regular.Equals(expected) || regular - expected < tolerance && regular >= 0), $"{regular}");

    [Fact]
    public void Distances_are_measured_and_compared_with_tolerance()
    {
        Assert.Equal(5.26f, MathfUtils.fastApproxDistance(0, 0, 3, 4));
        Assert.Equal(12 + 0.42f * 5.26f, MathfUtils.fastApproxDistance(0, 0, 0, 3, 4, 12));
        Assert.Equal((5, 16, 4),
            (MathfUtils.GetDistance(default, new(0, 3, 4)), MathfUtils.GetXZSqrtDistance(default, new(0, 3, 4)),
                MathfUtils.GetDistanceEx(default, new(1, 9, -4))));
        Assert.True(MathfUtils.Approximately(1d, 1.00009d) && !MathfUtils.Approximately(1f, 1.00009f));
        Assert.True(MathGUtils.Vector3EqualRejectY(default, new(0, 9, 0)) && !MathGUtils.Vector3Equal(default, new(0, 0.001f, 0)));
    }

    [Theory]
    [InlineData("[1.5,2,3]", 1.5f, 2, 3)]
    [InlineData("[1,x,-3]", 1, 0, -3)]
    [InlineData("1,2,3", 0, 0, 0)]
    [InlineData(null, 0, 0, 0)]
    public void Vectors_are_parsed_from_strings(string? text, float x, float y, float z) =>
        Assert.Equal(new Vector3(x, y, z), MathfUtils.ConvertToVector3(text));

    [Fact]
    public void ContainsPoint_handles_concave_polygons()
    {
        Vector2[] arrow = [new(0, 0), new(2, 1), new(0, 2), new(0.5f, 1)];
        Assert.True(MathfUtils.ContainsPoint(arrow, new(1, 1)));
        Assert.False(MathfUtils.ContainsPoint(arrow, new(0.2f, 1)));
        Assert.True(MathfUtils.ContainsPoint(arrow.ToList(), new(0.2f, 0.3f)));
        Assert.False(MathfUtils.ContainsPoint(null, default));
    }

    [Theory]
    [InlineData("0 0 2 2", "0 2 2 0", false, 1, 1, 1)]
    [InlineData("0 0 1 0", "1 0 1 1", true, 0, 9, 9)]
    [InlineData("0 0 2 0", "1 0 3 0", false, 0, 9, 9)]
    [InlineData("0 0 2 0", "1 0 3 0", true, 2, 1, 0)]
    [InlineData("0 0 2 0", "3 0 1 0", true, 2, 1, 0)]
    [InlineData("1 0 2 0", "0 0 3 0", true, 3, 1, 0)]
    [InlineData("0 0 1 0", "2 0 3 0", true, 0, 9, 9)]
    public void Crossing_and_collinear_segments_are_intersected(string ab, string cd, bool parallel, int kind, float x, float y)
    {
        float[] p = Array.ConvertAll($"{ab} {cd}".Split(' '), float.Parse);
        var at = new Vector2(9);
        Assert.Equal(kind, MathfUtils.SegmentsInterPoint(new(p[0], p[1]), new(p[2], p[3]), new(p[4], p[5]), new(p[6], p[7]), ref at, parallel));
        Assert.Equal(new Vector2(x, y), at);
    }

    [Fact]
    public void Ground_angles_and_Bezier_points_are_computed()
    {
        Assert.Equal(Vector3.UnitZ, MathGUtils.RadianToVector3(0));
        Assert.Equal(MathF.PI * 1.5f, MathGUtils.Vector3ToAngle(-Vector3.UnitZ), 0.00001f);
        List<Vector3> points = [default];
        MathGUtils.GetBeizerList(default, new(1, 2, 0), new(2, 0, 0), 2, ref points);
        Assert.Equal([default, default, new(1, 1, 0), new(2, 0, 0)], points);
    }

    [Fact]
    public void Numbers_are_truncated_and_hashed_at_fixed_decimals()
    {
        Assert.Equal(-1.234f, MathExt.ToFixed(-1.23456f), 0.000001f);
        Assert.Equal(1.999f, MathExt.ToFixed(1.9999f), 0.000001f);
        Assert.Equal(MathExt.GetFixedHashCode(1.234f), MathExt.GetFixedHashCode(1.2349f));
        Assert.Equal(MathExt.GetFixedHashCode(0.12f), MathExt.GetFixedHashCode(0.125f));
        Assert.NotEqual(MathExt.GetFixedHashCode(0.12f), MathExt.GetFixedHashCode(0.13f));
        Assert.Equal(0, MathExt.GetFixedHashCode(-0f));
    }

    [Fact]
    public void Terrain_height_ignores_other_layers()
    {
        using var host = new HeadlessHost();
        foreach ((string layer, float height) in ((string, float)[])[("Terrain", 3), ("Building", 20)])
        {
            var ground = new SceneObject(layer) { Layer = Layers.Number(layer) };
            ground.Transform.Position = new(0, height - 0.5f, 0);
            ground.Add<Shape3D>().Size = new(10, 1, 10);
        }

        Assert.Equal(3, MathGUtils.ComputePosHeight(new(1, 7, 2)), 0.001f);
        Assert.Equal(7, MathGUtils.ComputePosHeight(new(50, 7, 2)));
    }

    [Theory]
    [InlineData(-1, -0f)]
    [InlineData(1, -1e-9f)]
    public void An_angle_is_at_least_0_and_less_than_a_full_turn(float x, float z) =>
        Assert.InRange(MathGUtils.Vector3ToAngle(new Vector3(x, 0, z)), 0, MathF.BitDecrement(MathF.Tau));
}
