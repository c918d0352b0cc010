using Engine.Application;
using Engine.Scene;

namespace Engine.Physics;

/// <summary>Overlap queries against the active 2D colliders, at their current positions.</summary>
public static class Space2D
{
    private static CollisionWorld2D Shapes => Module<CollisionWorld2D>.Current;

    /// <summary>Returns a new array of the shapes that overlap a box rotated about z.</summary>
    public static Shape2D[] OverlapBox(Vector2 center, Vector2 size, float degrees, LayerSet layers) =>
        Shapes.Find(Body2D.Box(center, size, degrees), layers);

    /// <summary>Writes the shapes that overlap a rotated box to <paramref name="into"/>, as many as fit, and returns their count.</summary>
    public static int OverlapBox(Vector2 center, Vector2 size, float degrees, LayerSet layers, Shape2D[] into)
    {
        ArgumentNullException.ThrowIfNull(into);
        return Shapes.Find(Body2D.Box(center, size, degrees), layers, into);
    }

    /// <summary>Returns a new array of the shapes that overlap a circle.</summary>
    public static Shape2D[] OverlapCircle(Vector2 center, float radius, LayerSet layers) =>
        Shapes.Find(Body2D.Circle(center, radius), layers);

    /// <summary>Writes the shapes that overlap a circle to <paramref name="into"/>, as many as fit, and returns their count.</summary>
    public static int OverlapCircle(Vector2 center, float radius, LayerSet layers, Shape2D[] into)
    {
        ArgumentNullException.ThrowIfNull(into);
        return Shapes.Find(Body2D.Circle(center, radius), layers, into);
    }
}
