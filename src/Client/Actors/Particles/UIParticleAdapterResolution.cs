using Engine.Graphics;
using Engine.Particles;
using Engine.Scene;
using Engine.Ui;

/// <summary>
/// Writes the bounds of the enclosing clip rectangle into the materials of the descendant particle emitters, once at start.
/// The materials are shared, so everything else that uses them is clipped too.
/// </summary>
public class UIParticleAdapterResolution : StageBehaviour
{
    private ClipRectangle? found;

    public ClipRectangle? mask => found.OrNull() ?? (found = SceneObject.GetAbove<ClipRectangle>());

    protected override void OnStarted()
    {
        if (mask is not { } clip)
            return;
        var corners = new Vector3[4];
        clip.SceneObject.Get<UiRectangle>()!.GetCorners(corners);
        foreach (ParticleEmitter particles in SceneObject.GetAllBelow<ParticleEmitter>())
        {
            if (particles.SharedMaterial is not { } material || material == null)
                continue;
            material.Set("_MinX", corners[0].X);
            material.Set("_MinY", corners[0].Y);
            material.Set("_MaxX", corners[2].X);
            material.Set("_MaxY", corners[2].Y);
        }
    }
}
