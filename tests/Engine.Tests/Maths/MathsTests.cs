namespace Engine.Tests.Maths;

public sealed class MathsTests
{
    [Theory]
    [InlineData(2, 3, 4)]
    [InlineData(-2, 3, 4)]
    [InlineData(2, 3, 0)]
    [InlineData(2, 0, 4)]
    [InlineData(0, 3, 4)]
    public void A_matrix_keeps_its_rotation_at_any_scale(float x, float y, float z)
    {
        Quaternion rotation = Rotations.FromEuler(new(10, 20, 30));
        Assert.Equal(1, MathF.Abs(Quaternion.Dot(rotation, Matrix4.Place(default, rotation, new(x, y, z)).Rotation)), 0.0001f);
    }

    [Theory]
    [InlineData(0, 90, 0)]
    [InlineData(10, 20, 30)]
    [InlineData(350, 200, 100)]
    [InlineData(90, 40, 0)]
    [InlineData(89.95, 40, 30)]
    [InlineData(270, 40, 0)]
    public void Euler_angles_round_trip_through_a_quaternion(float x, float y, float z)
    {
        Vector3 angles = Rotations.ToEuler(Rotations.FromEuler(new(x, y, z)));
        Assert.True((angles - new Vector3(x, y, z)).Length() < 0.03f, angles.ToString());
    }

    [Fact]
    public void Space_is_left_handed_and_matrices_use_column_vectors()
    {
        Assert.True((Vector3.Transform(Vector3.UnitZ, Rotations.FromEuler(new(0, 90, 0))) - Vector3.UnitX).Length() < 1e-6f);
        Matrix4 place = Matrix4.Place(new(1, 2, 3), Rotations.FromEuler(new(0, 90, 0)), new(2, 2, 2));
        Assert.Equal((1f, 2f, 3f), (place[0, 3], place[1, 3], place[2, 3]));
        Assert.True((place.Point(Vector3.UnitZ) - new Vector3(3, 2, 3)).Length() < 1e-5f);
        Assert.True((place.Inverse.Point(place.Point(Vector3.One)) - Vector3.One).Length() < 1e-5f);
        Matrix4 moved = Matrix4.Place(Vector3.One, Quaternion.Identity, Vector3.One) * place;
        Assert.Equal(new Vector3(2, 3, 4), moved.Position);
    }

    [Fact]
    public void Look_handles_zero_and_vertical_directions()
    {
        foreach (Vector3 direction in (Vector3[])[default, Vector3.UnitY, -Vector3.UnitY, new(1, 2, 3)])
        {
            Quaternion look = Rotations.Look(direction, Vector3.UnitY);
            Vector3 expected = direction == default ? Vector3.UnitZ : Vector3.Normalize(direction);
            Assert.True((Vector3.Transform(Vector3.UnitZ, look) - expected).Length() < 1e-5f, direction.ToString());
        }
    }

    [Fact]
    public void Name_hashes_are_stable()
    {
        Assert.Equal(unchecked((int)2166136261), NameHash.Of(""));
        Assert.Equal(unchecked((int)0xE40C292C), NameHash.Of("a"));
    }

    [Fact]
    public void Vectors_are_formatted_with_two_decimals()
    {
        Assert.Equal("(1.00, -2.50, 3.00)", TextForm.Of(new Vector3(1, -2.5f, 3)));
    }

    [Fact]
    public void Colours_clamp_to_bytes_and_compare_approximately()
    {
        Assert.Equal(new Color32(255, 0, 128, 255), new Color(2, -1, 0.5f).To32());
        Assert.True(new Color(1, 1, 1) == new Color(1, 1, 0.999999f));
        Assert.False(new Color(1, 1, 1).Equals(new Color(1, 1, 0.999999f)));
    }

    [Fact]
    public void A_rectangle_excludes_its_right_edge()
    {
        var rect = new Rect(0, 0, 2, 2);
        Assert.True(rect.Contains(default) && !rect.Contains(new(2, 1)));
    }

    [Fact]
    public void Touching_boxes_overlap()
    {
        Assert.True(new Box(default, Vector3.One).Overlaps(new Box(new(2, 0, 0), Vector3.One)));
    }

    [Fact]
    public void A_curve_interpolates_between_keys_and_clamps_outside_them()
    {
        var curve = new Curve(new CurveKey(1, 10, 0, 10), new CurveKey(2, 20, 10, 0));
        Assert.Equal((10f, 15f, 20f, 0f), (curve.At(0), curve.At(1.5f), curve.At(3), new Curve().At(1)));
    }
}
