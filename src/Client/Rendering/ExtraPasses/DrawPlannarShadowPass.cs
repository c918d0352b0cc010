using Engine.Rendering;

/// <summary>Draws the "PlannarShadow" shader pass of all opaque renderers that the camera sees.</summary>
public sealed class DrawPlannarShadowPass : RenderPass
{
    /// <summary>Chooses the sort order only; the queue range stays the opaque one.</summary>
    public RenderQueueType renderQueueType = RenderQueueType.Opaque;

    public DrawPlannarShadowPass()
    {
        Event = PassEvent.AfterOpaques;
        Label = "DrawPlannarShadowPass";
    }

    protected override void Execute(RenderContext context, FrameData frame)
    {
        SortOrder order = renderQueueType == RenderQueueType.Transparent ? SortOrder.Transparent : frame.OpaqueOrder;
        context.Draw(frame.Culled, new("PlannarShadow", order), DrawFilter.Opaque);
    }
}
