using Engine.Physics;

namespace GAS.Runtime;

/// <summary>Selects every entity that has a shape in an area, once per shape.</summary>
public abstract class CatchAreaBase : TargetCatcherBase
{
    public const int MaxShapes = 32;

    /// <summary>The layers of the entities to hit. Always set it, since the default is none.</summary>
    public LayerSet checkLayer;

    public void Init(AbilitySystemComponent owner, LayerSet checkLayer)
    {
        Init(owner);
        this.checkLayer = checkLayer;
    }

    protected static void Append(Shape2D[] shapes, int count, List<AbilitySystemComponent?> results)
    {
        for (int i = 0; i < count; i++)
        {
            if (shapes[i].SceneObject.Get<AbilitySystemComponent>() is { } found)
                results.Add(found);
        }

        Array.Clear(shapes, 0, count);
    }
}
