using Engine.Physics;
using Engine.Rendering;

/// <summary>The renderers of a character's head or body, and the world box around those that are active.</summary>
/// <param name="turnsWithoutColliders">Whether bounds are rotated with their renderer when box colliders are requested but none exists.</param>
internal sealed class CasterGroup(bool turnsWithoutColliders)
{
    private readonly List<Renderer> renderers = [];
    private readonly List<Renderer> active = [];

    public Box Bounds { get; private set; }

    public void Add(Renderer renderer) => renderers.Add(renderer);

    public void Clear()
    {
        renderers.Clear();
        active.Clear();
    }

    /// <summary>False when no renderer is active or the box has no volume.</summary>
    public bool UpdateBounds(bool useBoxColliders)
    {
        active.Clear();
        foreach (Renderer renderer in renderers)
        {
            if (renderer != null && renderer.SceneObject.ActiveInTree)
                active.Add(renderer);
        }

        if (active.Count == 0)
            return false;
        Bounds = useBoxColliders ? AroundColliders() ?? AroundRenderers(turnsWithoutColliders) : AroundRenderers(turned: true);
        return Bounds.Extents is { X: > 0, Y: > 0, Z: > 0 };
    }

    public void AlignCasterPasses()
    {
        foreach (Renderer renderer in active)
        {
            if (renderer != null && renderer.OwnMaterial is { } material)
                material.SetPass("ShadowCaster", renderer.CastsShadows);
        }
    }

    private Box? AroundColliders()
    {
        Box? around = null;
        foreach (Renderer renderer in active)
        {
            if (renderer.SceneObject.Get<Shape3D>() is not { Kind: ShapeKind.Box } collider)
                continue;
            Box bounds = collider.Bounds;
            bounds.Enclose(around ?? bounds);
            around = bounds;
        }

        return around;
    }

    private Box AroundRenderers(bool turned)
    {
        Box around = active[0].Bounds;
        foreach (Renderer renderer in active)
        {
            Box bounds = renderer.Bounds;
            Vector3 extents = turned ? Vector3.Transform(bounds.Extents, renderer.Transform.Rotation) : bounds.Extents;
            around.Enclose(bounds.Center - extents);
            around.Enclose(bounds.Center + extents);
        }

        return around;
    }
}
