using Engine.Application;
using Engine.Scene;

namespace Engine.Physics;

/// <summary>Questions about the flat shapes of the scene, answered for where they stand now.</summary>
public static class Space2D
{
    private static FlatShapes Shapes => Module<FlatShapes>.Current;

    /// <summary>The shapes that overlap a box, turned about z.</summary>
    public static Shape2D[] OverlapBox(Vector2 center, Vector2 size, float degrees, LayerSet layers) =>
        Shapes.Find(FlatBody.Box(center, size, degrees), layers);

    /// <summary>The same into an array, as many as fit; gives their number.</summary>
    public static int OverlapBox(Vector2 center, Vector2 size, float degrees, LayerSet layers, Shape2D[] into)
    {
        ArgumentNullException.ThrowIfNull(into);
        return Shapes.Find(FlatBody.Box(center, size, degrees), layers, into);
    }

    /// <summary>The shapes that overlap a circle.</summary>
    public static Shape2D[] OverlapCircle(Vector2 center, float radius, LayerSet layers) =>
        Shapes.Find(FlatBody.Circle(center, radius), layers);

    /// <summary>The same into an array, as many as fit; gives their number.</summary>
    public static int OverlapCircle(Vector2 center, float radius, LayerSet layers, Shape2D[] into)
    {
        ArgumentNullException.ThrowIfNull(into);
        return Shapes.Find(FlatBody.Circle(center, radius), layers, into);
    }
}
