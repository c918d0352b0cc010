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
    private static ShadowCacheCamera? shadowCacheCamera;
    private static Light? mainLight;

    // Shared by all instances; the one created last decides their settings.
    private static ShadowCacheRenderPass? shadowCachePass;
    private static RealtimeShadowRenderPass? realtimeShadowPass;

    public Settings passSettings = new();

    private string lastActiveCam = "Camera";

    static QuonCustomShadowRenderFeature() => App.Ended += static () =>
    {
        shadowCacheCamera = null;
        mainLight = null;
        shadowCachePass = null;
        realtimeShadowPass = null;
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
        shadowCachePass = new(passSettings) { Event = passSettings.renderPassEvent };
        realtimeShadowPass = new(passSettings) { Event = passSettings.renderPassEvent + 1 };
    }

    protected override void Collect(PassList passes, FrameData frame)
    {
        if (shadowCacheCamera == null)
            return;
        foreach (string name in passSettings.CamNeedShadow)
        {
            if (name != frame.Camera.Name)
                continue;
            if (name != lastActiveCam)
            {
                lastActiveCam = name;
                shadowCacheCamera.UpdateShadowCam(frame.Camera);
            }

            passes.Add(realtimeShadowPass!);
            passes.Add(shadowCachePass!);
        }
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
