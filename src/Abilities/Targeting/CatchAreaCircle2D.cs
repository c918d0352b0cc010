using Engine.Physics;

namespace GAS.Runtime;

/// <summary>Selects the entities in a circle.</summary>
public class CatchAreaCircle2D : CatchAreaBase
{
    /// <summary>The query buffer shared by all circle catchers; shapes beyond its length are ignored.</summary>
    protected static readonly Shape2D[] Collider2Ds = new Shape2D[MaxShapes];

    public float radius;
    public Vector2 offset;
    public EffectCenterType centerType;

    public void Init(AbilitySystemComponent owner, LayerSet tCheckLayer, Vector2 offset, float radius)
    {
        Init(owner, tCheckLayer);
        this.offset = offset;
        this.radius = radius;
    }

    protected override void CatchTargetsNonAlloc(AbilitySystemComponent? mainTarget, List<AbilitySystemComponent?> results) =>
        Append(Collider2Ds, centerType switch
        {
            EffectCenterType.SelfOffset => AbilityAreaUtil.OverlapCircle2DNonAlloc(Owner, offset, radius, Collider2Ds, checkLayer),
            EffectCenterType.TargetOffset => AbilityAreaUtil.OverlapCircle2DNonAlloc(mainTarget, offset, radius, Collider2Ds, checkLayer),
            EffectCenterType.WorldSpace => Space2D.OverlapCircle(offset, radius, checkLayer, Collider2Ds),
            _ => 0,
        }, results);
}
