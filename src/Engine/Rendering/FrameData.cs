using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>What render passes know about the camera that is rendering. The instance is reused: don't keep it.</summary>
public sealed class FrameData
{
    private readonly List<VisibleLight> lights = [];
    private readonly List<Vector4> shadowBiases = [];

    internal FrameData() { }

    public Camera Camera { get; private set; } = null!;
    /// <summary>The size and format of the camera's render target.</summary>
    public TextureInfo CameraInfo { get; private set; }
    /// <summary>The camera's colour target.</summary>
    public Target CameraColor => Target.Camera;
    /// <summary>The camera's depth target.</summary>
    public Target CameraDepth => Target.CameraDepth;
    /// <summary>The renderers inside the camera's frustum.</summary>
    public CullResult Culled { get; private set; } = null!;
    /// <summary>The sort order for opaque objects.</summary>
    public SortOrder OpaqueOrder => SortOrder.Opaque;
    /// <summary>Up to eight lights: the directional ones first, then the nearest in view.</summary>
    public IReadOnlyList<VisibleLight> Lights => lights;
    /// <summary>The index in <see cref="Lights"/> of the brightest directional light; -1 when there is none.</summary>
    public int MainLight { get; private set; } = -1;
    /// <summary>The shadow bias of each light: depth bias in x, normal bias in y.</summary>
    public IReadOnlyList<Vector4> ShadowBiases => shadowBiases;

    internal void Set(Camera camera, TargetTexture target, CullResult culled)
    {
        (Camera, Culled) = (camera, culled);
        CameraInfo = new()
        {
            Width = target.Width,
            Height = target.Height,
            DepthBits = 24,
            Format = target.Format,
            Filter = target.Filter,
            Wrap = target.Wrap,
        };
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

/// <summary>A light that was selected for the camera that is rendering.</summary>
public struct VisibleLight
{
    public Light? Light;
    public LightKind Kind;
}
