using Engine.Particles;
using Engine.Scene;
using Engine.Ui;

/// <summary>Tells the materials of the effects below it once where the mask above them is. All who use these materials are cut off there.</summary>
public class UIParticleAdapterResolution : StageBehaviour
{
    private ClipRectangle? found;

    public ClipRectangle? mask => found != null ? found : found = SceneObject.GetAbove<ClipRectangle>();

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
