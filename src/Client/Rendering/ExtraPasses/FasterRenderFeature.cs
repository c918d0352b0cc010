using Engine.Graphics;
using Engine.Rendering;

/// <summary>Draws planar shadows after the opaque objects. Its values are published once, when the pipeline is loaded.</summary>
public sealed class FasterRenderFeature : RenderFeature
{
    private static readonly int lightDirectionId = Shader.Property("_InstanceLightDirection"),
        shadowColorId = Shader.Property("_InstanceShadowColor"),
        horizontalPlaneId = Shader.Property("_InstanceHorizontalPlane");

    private static readonly LoadedFeatures<FasterRenderFeature> loaded = new();

    public Color shadowColor = new(0, 0, 0, 0.3f);

    /// <summary>The world height onto which shadows are flattened.</summary>
    public float HorizontalPlane = 0.01f;

    /// <summary>Points towards the light.</summary>
    public Vector4 LightDirection = new(1, 1, 0, 0);

    /// <summary>The passes that every camera runs; null entries are skipped.</summary>
    public RenderPass?[] FasterRenderPass { get; private set; } = [];

    /// <summary>Sets the shader globals. All pipelines share them, so call this again when switching between pipelines with different values.</summary>
    public void Publish()
    {
        Shader.SetGlobal(lightDirectionId, LightDirection);
        Shader.SetGlobal(shadowColorId, shadowColor);
        Shader.SetGlobal(horizontalPlaneId, HorizontalPlane);
    }

    protected override void Create()
    {
        FasterRenderPass = [new DrawPlannarShadowPass()];
        loaded.Add(this);
        Publish();
    }

    protected override void Dispose()
    {
        loaded.Remove(this);
        loaded.Newest?.Publish();
    }

    protected override void Collect(PassList passes, FrameData frame)
    {
        foreach (RenderPass? pass in FasterRenderPass)
        {
            if (pass != null)
                passes.Add(pass);
        }
    }
}
