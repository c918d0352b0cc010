using Engine.Scene;
using Engine.Ui;

/// <summary>Caches the graphics that a tweener changes.</summary>
internal sealed class TargetGraphics
{
    private readonly List<UiGraphic> found = [];
    private bool isKnown;

    /// <summary>The target's graphic, optionally with those of its active descendants; looked up on the first call only.</summary>
    public List<UiGraphic> Of(Transform target, bool withChildren)
    {
        if (isKnown)
            return found;
        isKnown = true;
        if (withChildren)
            target.SceneObject.GetAllBelow(found);
        else if (target.SceneObject.Get<UiGraphic>() is { } graphic)
            found.Add(graphic);
        return found;
    }

    public void Forget()
    {
        isKnown = false;
        found.Clear();
    }
}
