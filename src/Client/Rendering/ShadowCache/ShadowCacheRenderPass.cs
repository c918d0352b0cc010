using Engine.Rendering;

namespace ShadowCache;

/// <summary>Draws the static casters into the cached map when it is out of date.</summary>
public sealed class ShadowCacheRenderPass : MainLightShadowPass
{
    public ShadowCacheRenderPass(QuonCustomShadowRenderFeature.Settings settings) : base(settings, 1u << (settings.CachedShadowrenderingLayerMask & 31)) =>
        Label = "ShadowCachePass";

    protected override void Configure(CommandList commands, TextureInfo camera)
    {
        if (PrepareCache() is { } cache)
            SetTarget(cache.cachedShadowMap);
    }

    protected override void Execute(RenderContext context, FrameData frame)
    {
        if (PrepareCache() is not { NeedsDrawing: true } cache)
            return;
        CommandList commands = CommandList.Rent(Label);
        commands.ClearTarget(ClearParts.Depth);
        commands.Flush();
        cache.SetDrawn(frame.Lights.Count > 0 && TryDrawCasters(commands, context, frame, cache.GetShadowCamera()));
        commands.GiveBack();
    }
}
