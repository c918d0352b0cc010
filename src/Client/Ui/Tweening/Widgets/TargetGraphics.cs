using Engine.Scene;
using Engine.Ui;

/// <summary>The graphics that a tweener changes, looked up once.</summary>
internal sealed class TargetGraphics
{
    private readonly List<UiGraphic> found = [];
    private bool isKnown;

    /// <summary>Those of an object, or of everything active in its tree.</summary>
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
