using Engine.Scene;

namespace Engine.Physics;

/// <summary>The active 2D shapes, searched linearly by overlap queries.</summary>
internal sealed class FlatShapes
{
    private readonly CreationList<Shape2D> shapes = new();

    public void Add(Shape2D shape) => shapes.Add(shape);

    public void Remove(Shape2D shape)
    {
        shapes.Remove(shape);
        shapes.CloseHoles();
    }

    public Shape2D[] Find(in FlatBody asked, LayerSet layers)
    {
        var found = new List<Shape2D>();
        for (int i = 0; i < shapes.Count; i++)
        {
            if (IsHit(i, asked, layers))
                found.Add(shapes[i]!);
        }

        return [.. found];
    }

    public int Find(in FlatBody asked, LayerSet layers, Shape2D[] into)
    {
        int count = 0;
        for (int i = 0; i < shapes.Count && count < into.Length; i++)
        {
            if (IsHit(i, asked, layers))
                into[count++] = shapes[i]!;
        }

        return count;
    }

    private bool IsHit(int i, in FlatBody asked, LayerSet layers) =>
        shapes[i] is { IsPendingDestroy: false } shape && layers.Has(shape.SceneObject.Layer) && FlatBody.Of(shape).Overlaps(asked);
}
