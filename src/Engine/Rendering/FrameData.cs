using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>What passes know of the picture that is being drawn.</summary>
public sealed class FrameData
{
    private readonly List<VisibleLight> lights = [];
    private readonly List<Vector4> shadowBiases = [];

    internal FrameData() { }

    /// <summary>Whose picture it is.</summary>
    public Camera Camera { get; private set; } = null!;
    /// <summary>How the picture is stored.</summary>
    public TextureInfo CameraInfo { get; private set; }
    /// <summary>The picture.</summary>
    public Target CameraColor => Target.Camera;
    /// <summary>Its depth.</summary>
    public Target CameraDepth => Target.CameraDepth;
    /// <summary>The renderers that the camera sees.</summary>
    public CullResult Culled { get; private set; } = null!;
    /// <summary>The order for what is opaque.</summary>
    public SortOrder OpaqueOrder => SortOrder.Opaque;
    /// <summary>The lights that reach the picture.</summary>
    public IReadOnlyList<VisibleLight> Lights => lights;
    /// <summary>The place of the brightest directional light among them; -1 without one.</summary>
    public int MainLight { get; private set; } = -1;
    /// <summary>Whether shadows can have soft edges.</summary>
    public bool SoftShadows => true;
    /// <summary>For each light how far shadows are moved away from what throws them: along the light, then along the surface.</summary>
    public IReadOnlyList<Vector4> ShadowBiases => shadowBiases;

    internal void Set(Camera camera, TargetTexture target, CullResult culled)
    {
        (Camera, Culled) = (camera, culled);
        CameraInfo = new() { Width = target.Width, Height = target.Height, DepthBits = 24, Format = target.Format, Filter = target.Filter, Wrap = target.Wrap };
    }

    internal void ClearLights()
    {
        lights.Clear();
        shadowBiases.Clear();
        MainLight = -1;
    }

    internal void Add(Light light)
    {
        if (light.Kind == LightKind.Directional && (MainLight < 0 || light.Intensity > lights[MainLight].Light!.Intensity))
            MainLight = lights.Count;
        lights.Add(new() { Light = light, Kind = light.Kind });
        shadowBiases.Add(new(1, 1, 0, 0));
    }
}

/// <summary>A light that reaches what a camera sees.</summary>
public struct VisibleLight
{
    /// <summary>The light.</summary>
    public Light? Light;
    /// <summary>How it shines.</summary>
    public LightKind Kind;
}
