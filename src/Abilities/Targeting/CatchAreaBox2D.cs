using Engine.Physics;

namespace GAS.Runtime;

/// <summary>Selects the entities in a box.</summary>
public class CatchAreaBox2D : CatchAreaBase
{
    /// <summary>The query buffer shared by all box catchers; shapes beyond its length are ignored.</summary>
    protected static readonly Shape2D[] Collider2Ds = new Shape2D[MaxShapes];

    public Vector2 offset;

    /// <summary>The box's angle in degrees, added to the Z rotation of the entity that it is positioned relative to.</summary>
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

    protected override void CatchTargetsNonAlloc(AbilitySystemComponent? mainTarget, List<AbilitySystemComponent?> results) =>
        Append(Collider2Ds, centerType switch
        {
            EffectCenterType.SelfOffset => AbilityAreaUtil.OverlapBox2DNonAlloc(Owner, offset, size, rotation, Collider2Ds, checkLayer),
            EffectCenterType.TargetOffset => AbilityAreaUtil.OverlapBox2DNonAlloc(mainTarget, offset, size, rotation, Collider2Ds, checkLayer),
            EffectCenterType.WorldSpace => Space2D.OverlapBox(offset, size, rotation, checkLayer, Collider2Ds),
            _ => 0,
        }, results);
}
