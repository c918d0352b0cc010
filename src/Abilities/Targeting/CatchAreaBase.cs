using Engine.Physics;

namespace GAS.Runtime;

/// <summary>Everybody with a shape in an area, once for each shape.</summary>
public abstract class CatchAreaBase : TargetCatcherBase
{
    protected const int MostShapes = 32;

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

/// <summary>Everybody in a box.</summary>
public class CatchAreaBox2D : CatchAreaBase
{
    /// <summary>Shared by all boxes; more shapes than these aren't caught.</summary>
    protected static readonly Shape2D[] Collider2Ds = new Shape2D[MostShapes];

    public Vector2 offset;

    /// <summary>In degrees, added to that of what it is placed by.</summary>
    public float rotation;
    public Vector2 size;
    public EffectCenterType centerType;

    public void Init(AbilitySystemComponent owner, LayerSet tCheckLayer, Vector2 offset, Vector2 size, float rotation)
    {
        Init(owner, tCheckLayer);
        this.offset = offset;
        this.size = size;
        this.rotation = rotation;
    }

    protected override void CatchTargetsNonAlloc(AbilitySystemComponent? mainTarget, List<AbilitySystemComponent?> results) => Append(Collider2Ds, centerType switch
    {
        EffectCenterType.SelfOffset => AbilityAreaUtil.OverlapBox2DNonAlloc(Owner, offset, size, rotation, Collider2Ds, checkLayer),
        EffectCenterType.TargetOffset => AbilityAreaUtil.OverlapBox2DNonAlloc(mainTarget, offset, size, rotation, Collider2Ds, checkLayer),
        EffectCenterType.WorldSpace => Space2D.OverlapBox(offset, size, rotation, checkLayer, Collider2Ds),
        _ => 0,
    }, results);
}

/// <summary>Everybody in a circle.</summary>
public class CatchAreaCircle2D : CatchAreaBase
{
    /// <summary>Shared by all circles; more shapes than these aren't caught.</summary>
    protected static readonly Shape2D[] Collider2Ds = new Shape2D[MostShapes];

    public float radius;
    public Vector2 offset;
    public EffectCenterType centerType;

    public void Init(AbilitySystemComponent owner, LayerSet tCheckLayer, Vector2 offset, float radius)
    {
        Init(owner, tCheckLayer);
        this.offset = offset;
        this.radius = radius;
    }

    protected override void CatchTargetsNonAlloc(AbilitySystemComponent? mainTarget, List<AbilitySystemComponent?> results) => Append(Collider2Ds, centerType switch
    {
        EffectCenterType.SelfOffset => AbilityAreaUtil.OverlapCircle2DNonAlloc(Owner, offset, radius, Collider2Ds, checkLayer),
        EffectCenterType.TargetOffset => AbilityAreaUtil.OverlapCircle2DNonAlloc(mainTarget, offset, radius, Collider2Ds, checkLayer),
        EffectCenterType.WorldSpace => Space2D.OverlapCircle(offset, radius, checkLayer, Collider2Ds),
        _ => 0,
    }, results);
}
