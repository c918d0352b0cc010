using Engine.Physics;

namespace GAS.Runtime;

/// <summary>Everybody in a box.</summary>
public class CatchAreaBox2D : CatchAreaBase
{
    /// <summary>Shared by all boxes; more shapes than these aren't caught.</summary>
    protected static readonly Shape2D[] Collider2Ds = new Shape2D[MaxShapes];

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
