using Engine.Graphics;

namespace GAS.General;

/// <summary>
/// Debug drawing. The client implements only <see cref="DrawLine"/>; the shape methods are no-ops that exist so that game code compiles.
/// </summary>
public static class DebugExtension
{
    private static readonly Color Cyan = new(0, 1, 1, 1);

    public static void DrawLine(Vector3 start, Vector3 end, Color? color = null, float duration = 0) => Drawing.DrawLine(start, end, color ?? Cyan, duration);

    /// <summary>Rotates a point counter-clockwise around a centre by an angle in degrees.</summary>
    public static Vector2 RotatePoint(Vector2 center, Vector2 point, float angle)
    {
        (float sin, float cos) = MathF.SinCos(angle * MathF.PI / 180);
        Vector2 d = point - center;
        return new Vector2(center.X + d.X * cos - d.Y * sin, center.Y + d.X * sin + d.Y * cos);
    }

    public static void DebugBox(Vector2 center, Vector2 size, float angle, Color color, float showTime) { }

    public static void DebugDrawCircle(Vector2 center, float radius, Color color, float showTime, int segments = 120) { }

    public static void DrawCircle(Vector3 position, Quaternion rotation, float radius, int segments = 120, Color? color = null, float duration = 0) { }

    public static void DrawCircle(Vector3 position, Vector3 forward, float radius, int segments = 120, Color? color = null, float duration = 0) { }

    public static void DrawArc(Vector3 position, Quaternion rotation, float radius, float angle,
        int segments = 120, Color? color = null, float duration = 0)
    { }

    public static void DrawArc(Vector3 position, Vector3 forward, float radius, float angle, int segments = 120, Color? color = null, float duration = 0) { }

    public static void DrawRing(Vector3 position, Quaternion rotation, float outerRadius, float innerRadius,
        int segments = 120, Color? color = null, float duration = 0)
    { }

    public static void DrawRing(Vector3 position, Vector3 forward, float outerRadius, float innerRadius,
        int segments = 120, Color? color = null, float duration = 0)
    { }

    public static void DrawRectangle(Vector3 position, Quaternion rotation, Vector2 size, Color? color = null, float duration = 0) { }

    public static void DrawRectangle(Vector3 position, Vector3 forward, Vector2 size, Color? color = null, float duration = 0) { }

    public static void DrawFrontRectangle(Vector3 position, Quaternion rotation, Vector2 size, Color? color = null, float duration = 0) { }

    public static void DrawFrontRectangle(Vector3 position, Vector3 forward, Vector2 size, Color? color = null, float duration = 0) { }

    public static void DrawCube(Vector3 position, Quaternion rotation, Vector3 size, Color? color = null, float duration = 0) { }

    public static void DrawCube(Vector3 position, Vector3 forward, Vector3 size, Color? color = null, float duration = 0) { }

    public static void DrawCylinder(Vector3 position, Quaternion rotation, float radius, float height,
        int segments = 120, Color? color = null, float duration = 0)
    { }

    public static void DrawCylinder(Vector3 position, Vector3 forward, float radius, float height,
        int segments = 120, Color? color = null, float duration = 0)
    { }

    public static void DrawCylinder(Vector3 top, Vector3 bottom, float radius, int segments = 120, Color? color = null, float duration = 0) { }

    public static void DrawSector(Vector3 position, Quaternion rotation, float radius, float angle,
        int segments = 120, Color? color = null, float duration = 0)
    { }

    public static void DrawSector(Vector3 position, Vector3 forward, float radius, float angle,
        int segments = 120, Color? color = null, float duration = 0)
    { }

    public static void DrawAnnularSector(Vector3 position, Quaternion rotation, float outerRadius, float innerRadius, float angle,
        int segments = 120, Color? color = null, float duration = 0)
    { }

    public static void DrawAnnularSector(Vector3 position, Vector3 forward, float outerRadius, float innerRadius, float angle,
        int segments = 120, Color? color = null, float duration = 0)
    { }

    public static void DrawArrow(Vector3 origin, Vector3 destination, Color? color = null, float duration = 0) { }

    public static void DrawArrow(Vector3 origin, Quaternion rotation, float length, Color? color = null, float duration = 0) { }

    public static void DrawArrow(Vector3 origin, Vector3 direction, float length, Color? color = null, float duration = 0) { }
}
