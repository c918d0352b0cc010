using Engine.Graphics;
using Engine.Rendering;

namespace ShadowCache;

/// <summary>Draws the casters of one rendering layer as the cache camera's shadow camera sees them.</summary>
public abstract class MainLightShadowPass : RenderPass
{
    private readonly uint renderingLayers;

    private protected MainLightShadowPass(QuonCustomShadowRenderFeature.Settings settings, uint renderingLayers)
    {
        Settings = settings;
        this.renderingLayers = renderingLayers;
    }

    private protected QuonCustomShadowRenderFeature.Settings Settings { get; }

    /// <summary>The registered cache camera, with a map of these settings' size. Looked up each time: a disabled one must not be drawn with.</summary>
    private protected ShadowCacheCamera? PrepareCache()
    {
        ShadowCacheCamera? cache = QuonCustomShadowRenderFeature.TryGetShadowCacheCameraClass();
        Int2 size = TargetTexture.Limit(Settings.shadowmapResolutionX, Settings.shadowmapResolutionY);
        if (cache != null && (cache.cachedShadowMap == null || cache.cachedShadowMap.Width != size.X || cache.cachedShadowMap.Height != size.Y))
            cache.InitCachedShadowMap(Settings.shadowmapResolutionX, Settings.shadowmapResolutionY, Settings.depthBit, PixelFormat.ShadowDepth);
        return cache;
    }

    /// <summary>Runs the recorded commands and draws the casters. False, and nothing done, when the shadow camera can't be used.</summary>
    private protected bool TryDrawCasters(CommandList commands, RenderContext context, FrameData frame, Camera shadowCamera)
    {
        // A shadow camera that is not orthographic has not been fitted yet: that needs a view camera and a light.
        if (!shadowCamera.Orthographic || !shadowCamera.TryGetCulling(out Culling culling))
            return false;
        // Accept everything towards the light: what lies before the near plane is drawn on it.
        culling.SetPlane(4, new Plane(0, 0, 0, 1));
        if (frame.MainLight >= 0)
        {
            Vector4 bias = RealtimeShadowRenderPass.GetShadowBias(
                Settings.depthBias, Settings.normalBias, frame.MainLight, frame.ShadowBiases, shadowCamera.Projection, Settings.shadowmapResolutionX);
            commands.SetShadowCaster(frame.Lights[frame.MainLight], bias);
        }

        commands.SetViewport(new(0, 0, Settings.shadowmapResolutionX, Settings.shadowmapResolutionY));
        commands.SetCamera(shadowCamera.View, shadowCamera.Projection);
        commands.Flush();
        DrawFilter filter = DrawFilter.Opaque with { Layers = frame.Camera.Shows, RenderingLayers = renderingLayers };
        context.Draw(context.Cull(culling), new("ShadowCaster", frame.OpaqueOrder), filter);
        return true;
    }
}
