using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using ShadowCache;

/// <summary>
/// Gives the listed cameras a main-light shadow map that is merged from two: a cached map of static casters, drawn only when the
/// <see cref="ShadowCacheCamera"/> is dirty, and a realtime map of the casters on rendering layer 0.
/// </summary>
public sealed class QuonCustomShadowRenderFeature : RenderFeature
{
    // A camera of this name is taken for the one that the cache camera follows from the start.
    private const string FirstCamera = "Camera";

    private static ShadowCacheCamera? shadowCacheCamera;
    private static Light? mainLight;

    // All instances use the passes, and so the settings, of the one created last.
    private static readonly LoadedFeatures<QuonCustomShadowRenderFeature> loaded = new();
    private static string lastActiveCam = FirstCamera;

    public Settings passSettings = new();

    private ShadowCacheRenderPass? shadowCachePass;
    private RealtimeShadowRenderPass? realtimeShadowPass;

    static QuonCustomShadowRenderFeature() => App.Ended += static () =>
    {
        shadowCacheCamera = null;
        mainLight = null;
        lastActiveCam = FirstCamera;
    };

    /// <summary>Registers the cache camera in place of any other. A <see cref="ShadowCacheCamera"/> does so itself when it is enabled.</summary>
    public static void UseShadowCacheCamera(ShadowCacheCamera camera) => shadowCacheCamera = camera;

    /// <summary>Clears the registration, whichever camera holds it.</summary>
    public static void UnUseShadowCacheCamera() => shadowCacheCamera = null;

    /// <summary>The registered cache camera, or null.</summary>
    public static ShadowCacheCamera? TryGetShadowCacheCameraClass() => shadowCacheCamera;

    /// <summary>Stores the light and hands it to the registered cache camera. One that registers later needs <see cref="RefreshMainLight"/>.</summary>
    public static void SetMainLight(Light? light)
    {
        mainLight = light;
        RefreshMainLight();
    }

    /// <summary>Hands the stored light to the registered cache camera, if there is one.</summary>
    public static void RefreshMainLight()
    {
        if (shadowCacheCamera != null)
            shadowCacheCamera.mainLight = mainLight;
    }

    protected override void Create()
    {
        loaded.Add(this);
        lastActiveCam = FirstCamera;
        shadowCachePass = new(passSettings) { Event = passSettings.renderPassEvent };
        realtimeShadowPass = new(passSettings) { Event = passSettings.renderPassEvent + 1 };
    }

    protected override void Dispose() => loaded.Remove(this);

    protected override void Collect(PassList passes, FrameData frame)
    {
        if (shadowCacheCamera == null || loaded.Newest is not { } newest || frame.Camera.MaxShadowDistance <= 0)
            return;
        foreach (string name in passSettings.CamNeedShadow)
        {
            if (name != frame.Camera.Name)
                continue;
            Follow(frame.Camera);
            passes.Add(newest.realtimeShadowPass!);
            passes.Add(newest.shadowCachePass!);
        }
    }

    /// <summary>Fits the shadow camera to this view unless it is already.</summary>
    private static void Follow(Camera view)
    {
        if (shadowCacheCamera == null || (view.Name == lastActiveCam && !HasLostCamera(shadowCacheCamera)))
            return;
        lastActiveCam = view.Name;
        shadowCacheCamera.UpdateShadowCam(view);

        static bool HasLostCamera(ShadowCacheCamera cache) => cache.renderCamera is not null && cache.renderCamera == null;
    }

    [Stored]
    public sealed class Settings
    {
        /// <summary>The event of the cache pass; the realtime pass runs right after it.</summary>
        public PassEvent renderPassEvent = PassEvent.AfterShadows;
        public int shadowmapResolutionX = 2048;
        public int shadowmapResolutionY = 2048;
        public int depthBit = 16;

        /// <summary>The number of the rendering layer of cached casters, not a mask: 3 stands for <c>RenderingLayers = 8</c>.</summary>
        public int CachedShadowrenderingLayerMask = 3;

        /// <summary>In texels.</summary>
        public float depthBias = 1, normalBias = 1;

        /// <summary>Merges both maps; by default made from the shader "Quon SRP/Z/CombinedShadowMap".</summary>
        public Material? combinedShadowMat;

        /// <summary>The exact names of the cameras that get shadows.</summary>
        public List<string> CamNeedShadow = [];
    }
}
