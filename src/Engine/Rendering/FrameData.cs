namespace Engine.Rendering;

/// <summary>What passes know of the picture that is being drawn.</summary>
public sealed class FrameData
{
    internal FrameData(Camera camera) => Camera = camera;

    /// <summary>Whose picture it is.</summary>
    public Camera Camera { get; }
    /// <summary>How the picture is stored.</summary>
    public TextureInfo CameraInfo { get; internal set; }
    /// <summary>The picture.</summary>
    public Target CameraColor { get; internal set; }
    /// <summary>Its depth.</summary>
    public Target CameraDepth { get; internal set; }
    /// <summary>The renderers that the camera sees.</summary>
    public CullResult Culled { get; internal set; } = new();
    /// <summary>The order for what is opaque.</summary>
    public SortOrder OpaqueOrder => SortOrder.Opaque;
    /// <summary>The lights that reach what it sees.</summary>
    public IReadOnlyList<VisibleLight> Lights { get; internal set; } = [];
    /// <summary>The place of the brightest directional light among them; -1 without one.</summary>
    public int MainLight { get; internal set; } = -1;
    /// <summary>Whether shadows have soft edges.</summary>
    public bool SoftShadows { get; internal set; }
    /// <summary>For each light how far shadows are moved away from what throws them: along the light, then along the surface.</summary>
    public IReadOnlyList<Vector4> ShadowBiases { get; internal set; } = [];
}

/// <summary>A light that reaches what a camera sees.</summary>
public struct VisibleLight
{
    /// <summary>The light.</summary>
    public Light? Light;
    /// <summary>How it shines.</summary>
    public LightKind Kind;
}
