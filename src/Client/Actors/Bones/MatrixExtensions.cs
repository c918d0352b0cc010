/// <summary>Splits a transform matrix into rotation, position and scale.</summary>
public static class MatrixExtensions
{
    public static Quaternion ExtractRotation(this Matrix4 matrix) => matrix.Rotation;

    public static Vector3 ExtractPosition(this Matrix4 matrix) => matrix.Position;

    /// <summary>The lengths of the first three columns, over all four rows. Never negative, unlike <see cref="Matrix4.Scale"/>.</summary>
    public static Vector3 ExtractScale(this Matrix4 matrix) => new(ColumnLength(matrix, 0), ColumnLength(matrix, 1), ColumnLength(matrix, 2));

    private static float ColumnLength(in Matrix4 m, int column) => new Vector4(m[0, column], m[1, column], m[2, column], m[3, column]).Length();
}
