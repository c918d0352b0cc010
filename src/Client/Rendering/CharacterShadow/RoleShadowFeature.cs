using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>
/// Gives one character, the registered <see cref="UniqueShadowController"/>, a shadow map of its own, with one cascade for the head
/// and one for the body side by side.
/// </summary>
public sealed partial class RoleShadowFeature : RenderFeature
{
    public const string RoleShadowCameraStr = "UniqueShadowCamera";

    private const string ProfilerTag = "ShadowBuffer";
    private const int ShadowmapBufferBits = 16;

    /// <summary>For the game's own use; the feature reads neither.</summary>
    public static float DepthBiasOffset, NormalBiasOffset;

    // World to shadow clip space for both cascades, then the matrix that means "no shadow".
    private static Matrix4[] shadowMatrices = [];
    private static Matrix4[] offsetMatrices = [];

    public Settings _settings = new();
    public bool UseHeadPass = true;
    public bool UseBodyPass = true;

    private UniqueShadowPass? headPass;
    private UniqueShadowBodyPass? bodyPass;
    private EditorPlayPass? editPass;

    static RoleShadowFeature() => App.Ended += static () =>
    {
        _cameraCtrl = null;
        DepthBiasOffset = 0;
        NormalBiasOffset = 0;
    };

    internal static UniqueShadowController? _cameraCtrl { get; private set; }

    /// <summary>Registers the character in place of any other.</summary>
    public static void UseShadowController(UniqueShadowController camctrl) => _cameraCtrl = camctrl;

    /// <summary>Clears the registration, whichever controller holds it.</summary>
    public static void UnuseShadowController(UniqueShadowController camctrl)
    {
        _cameraCtrl = null;
        HideShadow();
    }

    public static bool IsUseingShadowController() => _cameraCtrl != null;

    /// <summary>Converts a depth and a normal bias in texels to the caster offsets in world units; zero unless the light is directional.</summary>
    public static Vector4 GetShadowBias(VisibleLight shadowLight, int shadowLightIndex, bool supportsSoftShadows,
        float maxDistance, Vector2 bias, Matrix4 lightProjectionMatrix, float shadowResolution)
    {
        const float SoftKernelRadius = 2.5f;
        if (shadowLightIndex < 0 || shadowLight.Kind != LightKind.Directional)
            return Vector4.Zero;
        Vector2 offsets = -bias * ShadowMaps.TexelSize(lightProjectionMatrix, shadowResolution);
        if (supportsSoftShadows && shadowLight.Light is { Shadows: ShadowKind.Soft })
            offsets *= SoftKernelRadius;
        return new(offsets, 0, 0);
    }

    protected override void Create()
    {
        shadowMatrices = new Matrix4[3];
        offsetMatrices = new Matrix4[2];
        _settings.zBufferParams = new Vector4[2];
        Array.Resize(ref _settings.cascadeSplitDistances, 2);
        Shader.SetKeyword("SUPPORT_SHADOWMAP", on: true);

        int cascades = 0;
        if (UseHeadPass)
            headPass = new(_settings, cascades++);
        if (UseBodyPass)
            bodyPass = new(_settings, cascades++);
        _settings.numCascade = cascades;
        if (!App.IsPlaying)
            editPass = new(_settings);
    }

    protected override void Collect(PassList passes, FrameData frame)
    {
        if (!App.IsPlaying && editPass != null)
            passes.Add(editPass);
        if (!IsUseingShadowController())
        {
            HideShadow();
            return;
        }

        if (UseHeadPass && headPass != null)
            passes.Add(headPass);
        if (UseBodyPass && bodyPass != null)
            passes.Add(bodyPass);
    }

    protected override void OnDisabled() => HideShadow();

    /// <summary>Sets the shadow strength to 0; otherwise the last published map and matrices would leave the shadow on the ground.</summary>
    private static void HideShadow() => Shader.SetGlobal(UniqueShadowConstantBufferID._ShadowParamID, Vector4.Zero);

    private static TextureInfo MapInfo(Settings settings, Filter filter) => new()
    {
        Width = settings.shadowmapsize.Y,
        Height = settings.shadowmapsize.Y,
        DepthBits = ShadowmapBufferBits,
        Format = PixelFormat.ShadowDepth,
        Filter = filter,
    };

    private static void PublishCascades(CommandList commands, Settings settings)
    {
        Vector4 first = settings.cascadeSplitDistances[0], second = settings.cascadeSplitDistances[1];
        settings.cascadeShadowSplitSphereRadii = new(first.W * first.W, second.W * second.W, 0, 0);
        commands.SetGlobal(UniqueShadowConstantBufferID._WorldToShadowID, shadowMatrices);
        commands.SetGlobal(UniqueShadowConstantBufferID._OffsetMatricesID, offsetMatrices);
        commands.SetGlobal(UniqueShadowConstantBufferID._cascadeUniqueShadowSpheresID_0, first);
        commands.SetGlobal(UniqueShadowConstantBufferID._cascadeUniqueShadowSpheresID_1, second);
        commands.SetGlobal(UniqueShadowConstantBufferID._cascadeUniqueShadowSplitSphereRadii, settings.cascadeShadowSplitSphereRadii);
    }

    [Stored]
    public sealed class Settings
    {
        /// <summary>At the default, opaque receivers read the previous frame's map; <see cref="PassEvent.BeforeOpaques"/> avoids that.</summary>
        public PassEvent renderPassEvent = PassEvent.AfterOpaques;

        /// <summary>Not used by the feature.</summary>
        public Material? material, uniqueShadowMat;

        /// <summary>The layers of the casters; empty by default.</summary>
        public LayerSet overRenderLayer;

        /// <summary>The ends of the queue range, in either order.</summary>
        public int overlayQueueMin = 2000, overlayQueueMax = 3000;

        /// <summary>The size of one cascade in texels.</summary>
        public int shadowmapResolutionX = 1024, shadowmapResolutionY = 1024;

        /// <summary>The size of the atlas; the map is Y × Y. Two cascades of 1024 need (2048, 2048).</summary>
        public Int2 shadowmapsize = new(1024, 1024);

        /// <summary>Not used by the feature.</summary>
        public SizeEnum MapSize = SizeEnum.s2048;
        public float uniqueDistance = 1;

        /// <summary>Depth bias and normal bias in texels.</summary>
        public Vector2 headbias, bodybias;
        public float maxShadowDistance = 10;

        /// <summary>Set by the feature to the number of its passes.</summary>
        public int numCascade = 2;
        public float selectCascadeOffset = 2;

        /// <summary>Gives the body pass the colour targets "_VarianceMap" and "_VarianceMap2".</summary>
        public bool UseVSM;

        /// <summary>A compute shader asset; never dispatched.</summary>
        public EngineObject? CS;

        /// <summary>Set by the feature: the squared radii of both bounding spheres.</summary>
        public Vector4 cascadeShadowSplitSphereRadii;

        /// <summary>Set by the feature: the centre and radius of each cascade's bounding sphere.</summary>
        public Vector4[] cascadeSplitDistances = new Vector4[2];
        public Vector4[] zBufferParams = new Vector4[2];

        public enum SizeEnum
        {
            s1024 = 1024,
            s2048 = 2048,
            s4096 = 4096,
            s8192 = 8192,
        }
    }
}
