using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Renders one camera: culling, feature passes, opaque and transparent objects, and image effects.</summary>
internal sealed class CameraRenderer
{
    private const string ShadowKeyword = "_MAIN_LIGHT_SHADOWS";

    private static readonly int shadowMap = Shader.Property("_MainLightShadowmapTexture"), clipToView = Shader.Property("_ClipToView");

    private readonly RenderLists lists;
    private readonly GraphicsState graphics;
    private readonly DrawContext drawContext;
    private readonly FrameMeshes meshes;
    private readonly Clocks clocks;
    private readonly DrawList items = new();
    private readonly CullResult culled = new();
    private readonly PassRunner passes;
    private readonly LightValues lights;
    private readonly FrameData frame = new();
    private readonly PropertyBlock unshadowed = new();
    private readonly List<Component> effects = [];
    private CameraView view;

    public CameraRenderer(RenderLists lists, GraphicsState graphics, FrameMeshes meshes, Clocks clocks)
    {
        this.lists = lists;
        this.graphics = graphics;
        this.meshes = meshes;
        this.clocks = clocks;
        // Null without an OpenGL context, but then Draw returns before using it.
        drawContext = graphics.DrawContext!;
        lights = new(lists, graphics);
        passes = new(this, graphics);
        // Instanced draws receive no shadows: these override the global strengths with 0.
        unshadowed.Set("_MainLightShadowParams", Vector4.Zero);
        unshadowed.Set("_UniqueShadowParams", Vector4.Zero);
    }

    /// <summary>The colour and depth targets of the camera that is rendering.</summary>
    public TargetTexture Color { get; private set; } = null!;
    public TargetTexture Depth { get; private set; } = null!;

    /// <summary>The draw settings with the pass tags that a camera draws by itself.</summary>
    public static DrawSettings DefaultSettings(SortOrder order)
    {
        var settings = new DrawSettings("UniversalForward", order);
        settings.SetTag(1, "LightweightForward");
        settings.SetTag(2, "UniversalForwardOnly");
        settings.SetTag(3, "SRPDefaultUnlit");
        return settings;
    }

    public void Draw(Camera camera)
    {
        if (!camera.TryGetCulling(out Culling culling))
            return;
        view = new(camera);
        culled.Renderers.Clear();
        Cull(culling, culled);
        foreach (Renderer renderer in culled.Renderers)
            renderer.DrawnInFrame = clocks.Frame;
        if (!graphics.HasContext)
            return;

        TargetTexture target = camera.Target.OrNull() ?? graphics.Surface;
        TargetTexture? rented = target.Depth == null ? TargetTexture.Rent(target.Width, target.Height, 0, PixelFormat.Depth24) : null;
        (Color, Depth) = (target, rented ?? target.Depth!);
        try
        {
            Draw(camera, target, culling);
        }
        finally
        {
            TargetTexture.GiveBack(rented);
            items.Clear();
        }
    }

    /// <summary>Binds the camera's own targets and matrices.</summary>
    public void BindTarget() => BindTarget(Color, Depth);

    /// <summary>Binds the given targets with the camera's matrices.</summary>
    public void BindTarget(TargetTexture? color, TargetTexture? depth)
    {
        drawContext.SetTarget(color, depth);
        drawContext.SetCamera(view.View, view.Projection, view.Position);
    }

    public void Cull(in Culling culling, CullResult found)
    {
        for (int i = 0; i < lists.Renderers.Count; i++)
        {
            if (lists.Renderers[i].OrNull() is { } renderer
                && culling.Layers.Has(renderer.SceneObject.Layer) && culling.Intersects(renderer.Bounds))
                found.Renderers.Add(renderer);
        }
    }

    public void DrawRenderers(CullResult list, in DrawSettings settings, in DrawFilter filter, bool isDefaultPass = false)
    {
        items.Clear();
        bool onlyCasters = settings.DrawsShadowCasters;
        foreach (Renderer renderer in list.Renderers)
        {
            if (onlyCasters && !renderer.CastsShadows)
                continue;
            if (renderer != null
                && filter.Layers.Has(renderer.SceneObject.Layer) && (renderer.RenderingLayers & filter.RenderingLayers) != 0)
                Add(renderer, filter);
        }

        if (isDefaultPass)
            AddNonRenderers(filter);
        items.Draw(drawContext, settings.Order, settings);
    }

    private void Draw(Camera camera, TargetTexture target, in Culling culling)
    {
        PublishValues(culling);
        frame.Set(camera, target, culled);
        try
        {
            passes.Begin(lists.Pipelines.Of(camera.PipelineIndex), frame);
            DrawSteps(camera, target);
        }
        finally
        {
            passes.End();
        }
    }

    private void PublishValues(in Culling culling)
    {
        // Shadows are off until a pass renders a shadow map for this camera.
        graphics.Keywords.Set(ShadowKeyword, on: false);
        graphics.Globals.Set(shadowMap, graphics.White);
        // Full-screen draws replace the view and projection, but still need the camera's to reconstruct positions.
        graphics.Globals.Set(clipToView, view.ClipToView);
        lights.Set(view, culling, frame);
    }

    /// <summary>Draws the scene, with the passes at their events.</summary>
    private void DrawSteps(Camera camera, TargetTexture target)
    {
        BindTarget();
        drawContext.Clear(camera.ClearsColor && !camera.IsOverlay ? camera.Background : null, depth: true);
        passes.RunUpTo(PassEvent.AfterOpaques);
        DrawDefaultPass(SortOrder.Opaque, DrawFilter.Opaque);
        passes.RunUpTo(PassEvent.AfterSky);
        foreach (CommandList commands in camera.AfterSky)
        {
            BindTarget();
            Callbacks.Run(static commands => commands.Execute(), commands);
        }

        passes.RunUpTo(PassEvent.AfterTransparents);
        DrawDefaultPass(SortOrder.Transparent, new() { QueueMin = DrawFilter.LastOpaque + 1, QueueMax = int.MaxValue, Layers = new(~passes.Reserved.Bits) });
        passes.RunUpTo((PassEvent)int.MaxValue);
        ApplyEffects(camera, target);
    }

    private void DrawDefaultPass(SortOrder order, in DrawFilter filter)
    {
        BindTarget();
        DrawRenderers(culled, DefaultSettings(order), filter, isDefaultPass: true);
    }

    private void Add(Renderer renderer, in DrawFilter filter)
    {
        bool hasItem = false;
        DrawItem item = default;
        for (int i = 0; i < renderer.MaterialCount; i++)
        {
            if (renderer.MaterialAt(i).OrNull() is not { } material || material.Queue < filter.QueueMin || material.Queue > filter.QueueMax)
                continue;
            if (!hasItem && !renderer.TryGetDrawItem(view, out item))
                return;
            hasItem = true;
            item.Material = material;
            item.Queue = material.Queue;
            item.Order = renderer.Order;
            item.Block = renderer.Block;
            item.Distance = view.DistanceTo(renderer.Bounds.Center);
            items.Add(item);
        }
    }

    /// <summary>Adds the draw calls that come from no renderer: queued meshes, lines and canvases.</summary>
    private void AddNonRenderers(in DrawFilter filter)
    {
        foreach (FrameMesh mesh in meshes.Meshes)
        {
            if (!view.Camera.Shows.Has(mesh.Layer) || mesh.Mesh == null || mesh.Material == null || mesh.Mesh.Geometry is not { } geometry
                || mesh.Material.Queue < filter.QueueMin || mesh.Material.Queue > filter.QueueMax)
                continue;
            items.Add(new()
            {
                Geometry = geometry,
                Material = mesh.Material,
                Queue = mesh.Material.Queue,
                IndexCount = mesh.Mesh.Triangles.Length,
                Matrix = mesh.Matrix,
                Instances = mesh.Instances,
                Block = mesh.Instances == null ? null : unshadowed,
                Distance = view.DistanceTo(mesh.Matrix.Point(mesh.Mesh.Bounds.Center)),
            });
        }

        if (filter.QueueMax <= DrawFilter.LastOpaque)
            return;
        if (meshes.LineCount > 0)
        {
            Material material = graphics.MaterialOf("UI/Unlit/Transparent");
            items.Add(new() { Geometry = meshes.Lines, Material = material, IndexCount = meshes.LineCount * 2, Order = int.MaxValue });
        }

        lists.AddFromSources(view.Camera, items);
    }

    /// <summary>Chains the image effects on the camera's object, and copies the last result back into the target.</summary>
    private void ApplyEffects(Camera camera, TargetTexture target)
    {
        // A copy, because an effect may add or remove components.
        effects.Clear();
        foreach (Component component in camera.SceneObject.Components)
        {
            if (component is IPictureEffect)
                effects.Add(component);
        }

        TargetTexture current = target;
        foreach (Component effect in effects)
        {
            if (!effect.IsActive)
                continue;
            TargetTexture result = TargetTexture.Rent(target.Width, target.Height, 0, target.Format);
            if (TryApply(effect, current, result))
                (current, result) = (result, current);
            if (!ReferenceEquals(result, target))
                TargetTexture.GiveBack(result);
        }

        if (ReferenceEquals(current, target))
            return;
        drawContext.Blit(current, target, null, 0);
        TargetTexture.GiveBack(current);
    }

    private static bool TryApply(Component effect, TargetTexture picture, TargetTexture result)
    {
        try
        {
            ((IPictureEffect)effect).Apply(picture, result);
            return true;
        }
        catch (Exception e)
        {
            Log.Exception(e, effect);
            return false;
        }
    }
}
