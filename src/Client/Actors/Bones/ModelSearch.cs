using Engine.Scene;

namespace QUON.Common;

internal static class ModelSearch
{
    /// <summary>The first component, root first, that is active whenever the model is shown. Also works while the model is hidden.</summary>
    public static T? FindShown<T>(SceneObject model) where T : class
    {
        T? found = model.Get<T>();
        for (int i = 0; found is null && i < model.Transform.ChildCount; i++)
        {
            if (model.Transform.Child(i).SceneObject is { Active: true } child)
                found = FindShown<T>(child);
        }

        return found;
    }
}
