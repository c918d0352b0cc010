using Engine.Scene;

namespace Engine.Physics;

/// <summary>The active 2D shapes, searched linearly by overlap queries.</summary>
internal sealed class CollisionWorld2D
{
    private readonly CreationList<Shape2D> shapes = new();

    public void Add(Shape2D shape) => shapes.Add(shape);

    public void Remove(Shape2D shape)
    {
        shapes.Remove(shape);
        shapes.Compact();
    }

    public Shape2D[] Find(in Body2D query, LayerSet layers)
    {
        var found = new List<Shape2D>();
        for (int i = 0; i < shapes.Count; i++)
        {
            if (IsHit(i, query, layers))
                found.Add(shapes[i]!);
        }

        return [.. found];
    }

    public int Find(in Body2D query, LayerSet layers, Shape2D[] into)
    {
        int count = 0;
        for (int i = 0; i < shapes.Count && count < into.Length; i++)
        {
            if (IsHit(i, query, layers))
                into[count++] = shapes[i]!;
        }

        return count;
    }

    private bool IsHit(int i, in Body2D query, LayerSet layers) =>
        shapes[i].OrNull() is { } shape && layers.Has(shape.SceneObject.Layer) && Body2D.Of(shape).Overlaps(query);
}
