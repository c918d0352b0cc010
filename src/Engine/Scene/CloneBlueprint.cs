namespace Engine.Scene;

/// <summary>The parts of a template in the order in which they were cloned. All pooled clones of the template share it.</summary>
internal sealed class CloneBlueprint
{
    private CloneBlueprint(SceneObject template)
    {
        var objects = new List<SceneObject>();
        var components = new List<Component>();
        var parents = new List<int>();
        var places = new List<int>();
        Add(template, parent: -1, place: 0);
        Objects = [.. objects];
        Components = [.. components];
        Parents = [.. parents];
        Places = [.. places];
        ComponentCounts = Array.ConvertAll(Objects, static original => ((SceneObject)original.Copy!).Components.Count);
        ChildCounts = Array.ConvertAll(Objects, static original => ((SceneObject)original.Copy!).OwnTransform.Children.Count);

        void Add(SceneObject original, int parent, int place)
        {
            int number = objects.Count;
            objects.Add(original);
            parents.Add(parent);
            places.Add(place);
            foreach (Component component in original.Components)
            {
                if (IsCloned(component))
                    components.Add(component);
            }

            int next = 0;
            foreach (Transform child in original.OwnTransform.Children)
            {
                if (!child.IsPendingDestroy)
                    Add(child.Owner!, number, next++);
            }
        }
    }

    public SceneObject[] Objects { get; }

    public Component[] Components { get; }

    /// <summary>For each object the number of its parent.</summary>
    public int[] Parents { get; }

    /// <summary>For each object its place among its siblings.</summary>
    public int[] Places { get; }

    /// <summary>For each object how many components a new clone of it has.</summary>
    public int[] ComponentCounts { get; }

    public int[] ChildCounts { get; }

    /// <summary>Call while the template is being cloned.</summary>
    public static CloneBlueprint Of(SceneObject template) =>
        template.Blueprint is { } known && known.IsCurrent() ? known : template.Blueprint = new CloneBlueprint(template);

    /// <summary>Whether the template still has these parts. One that was destroyed stays as it was.</summary>
    public bool IsCurrent()
    {
        if (Objects[0].IsPendingDestroy)
            return true;
        int objects = 0, components = 0;
        return Matches(Objects[0], ref objects, ref components) && objects == Objects.Length && components == Components.Length;
    }

    private static bool IsCloned(Component component) => component is not Transform && !component.IsPendingDestroy;

    private bool Matches(SceneObject original, ref int objects, ref int components)
    {
        if (objects >= Objects.Length || !ReferenceEquals(Objects[objects++], original))
            return false;
        foreach (Component component in original.Components)
        {
            if (IsCloned(component) && (components >= Components.Length || !ReferenceEquals(Components[components++], component)))
                return false;
        }

        foreach (Transform child in original.OwnTransform.Children)
        {
            if (!child.IsPendingDestroy && !Matches(child.Owner!, ref objects, ref components))
                return false;
        }

        return true;
    }
}
