using Engine.Physics;

namespace GAS.Runtime;

/// <summary>
/// Finds the shapes in a box or circle at an offset from an entity or another transform. The horizontal offset is mirrored if that
/// transform has a negative X scale (faces left). A null or destroyed entity finds nothing.
/// </summary>
public static class AbilityAreaUtil
{
    public static Shape2D[] OverlapBox2D(AbilitySystemComponent? asc, Vector2 offset, Vector2 size, float angle,
        LayerSet layerMask, Transform? relativeTransform = null) =>
        asc == null ? [] : Space2D.OverlapBox(Center(asc, offset, relativeTransform), size, Angle(asc, angle), layerMask);

    /// <summary>Returns the number of shapes written to <paramref name="results"/>.</summary>
    public static int OverlapBox2DNonAlloc(
        AbilitySystemComponent? asc, Vector2 offset, Vector2 size, float angle, Shape2D[] results, LayerSet layerMask, Transform? relativeTransform = null) =>
        asc == null ? 0 : Space2D.OverlapBox(Center(asc, offset, relativeTransform), size, Angle(asc, angle), layerMask, results);

    /// <summary>
    /// Queries a box relative to the spec's owner or target, or centred at the offset in world space. Returns the number of shapes found.
    /// </summary>
    public static int TimelineAbilityOverlapBox2D<T>(
        TimelineAbilitySpecT<T> spec,
        Vector2 offset,
        Vector2 size,
        float angle,
        LayerSet layerMask,
        Shape2D[] results,
        EffectCenterType centerType,
        Transform? relativeTransform = null) where T : AbstractAbility => centerType switch
        {
            EffectCenterType.SelfOffset => OverlapBox2DNonAlloc(spec.Owner, offset, size, angle, results, layerMask, relativeTransform),
            EffectCenterType.TargetOffset => OverlapBox2DNonAlloc(spec.Target, offset, size, angle, results, layerMask, relativeTransform),
            EffectCenterType.WorldSpace => Space2D.OverlapBox(offset, size, angle, layerMask, results),
            _ => 0,
        };

    public static Shape2D[] OverlapCircle2D(AbilitySystemComponent? asc, Vector2 offset, float radius,
        LayerSet layerMask, Transform? relativeTransform = null) =>
        asc == null ? [] : Space2D.OverlapCircle(Center(asc, offset, relativeTransform), radius, layerMask);

    public static int OverlapCircle2DNonAlloc(
        AbilitySystemComponent? asc, Vector2 offset, float radius, Shape2D[] results, LayerSet layerMask, Transform? relativeTransform = null) =>
        asc == null ? 0 : Space2D.OverlapCircle(Center(asc, offset, relativeTransform), radius, layerMask, results);

    private static Vector2 Center(AbilitySystemComponent asc, Vector2 offset, Transform? relativeTransform)
    {
        Transform reference = relativeTransform.OrNull() ?? asc.Transform;
        Vector3 position = reference.Position;
        return new Vector2(reference.WorldScale.X > 0 ? position.X + offset.X : position.X - offset.X, position.Y + offset.Y);
    }

    private static float Angle(AbilitySystemComponent asc, float angle) => asc.Transform.Angles.Z + angle;
}
