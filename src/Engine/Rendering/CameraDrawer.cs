using Engine.Application;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws what a camera sees.</summary>
internal sealed class CameraDrawer(RenderLists lists, GraphicsState graphics, FrameMeshes meshes, Clocks clocks)
{
    private const int LastOpaque = 2500;

    private readonly LightValues lights = new(lists, graphics);
    private readonly Stack<(DrawList Opaque, DrawList Transparent)> free = [];

    /// <summary>The passes that cameras draw.</summary>
    public static string[] Tags { get; } = ["UniversalForward", "LightweightForward", "UniversalForwardOnly", "SRPDefaultUnlit"];

    public void Draw(Camera camera)
    {
        if (camera.PixelWidth < 1 || camera.PixelHeight < 1)
            return;
        // A camera may be drawn while another one is, so each picture has its own lists.
        if (!free.TryPop(out var picture))
            picture = (new(), new());
        try
        {
            var view = new CameraView(camera);
            AddRenderers(view, picture.Opaque, picture.Transparent);
            if (graphics.Card is not { } card)
                return;
            AddMeshes(view, picture.Opaque, picture.Transparent);
            foreach (IDrawSource source in lists.Sources)
                source.AddTo(camera, picture.Transparent);
            Draw(view, card, picture.Opaque, picture.Transparent);
        }
        finally
        {
            picture.Opaque.Clear();
            picture.Transparent.Clear();
            free.Push(picture);
        }
    }

    private void AddRenderers(in CameraView view, DrawList opaque, DrawList transparent)
    {
        for (int i = 0; i < lists.Renderers.Count; i++)
        {
            if (lists.Renderers[i] is not { IsDoomed: false } renderer || !view.Shows(renderer.SceneObject.Layer))
                continue;
            Box bounds = renderer.Bounds;
            if (!view.Sees(bounds))
                continue;
            renderer.DrawnInFrame = clocks.Frame;
            if (!graphics.HasContext || !renderer.TryShape(view, out DrawItem item))
                continue;
            item.Order = renderer.Order;
            item.Distance = view.DistanceTo(bounds.Center);
            item.Block = renderer.Block;
            for (int m = 0; m < renderer.MaterialCount; m++)
            {
                if (renderer.MaterialAt(m) is { IsDoomed: false } material)
                    Add(item, material, opaque, transparent);
            }
        }
    }

    private void AddMeshes(in CameraView view, DrawList opaque, DrawList transparent)
    {
        foreach (FrameMesh mesh in meshes.Meshes)
        {
            if (!view.Shows(mesh.Layer) || mesh.Mesh == null || mesh.Material == null || mesh.Mesh.Geometry is not { } geometry)
                continue;
            Add(new DrawItem
            {
                Geometry = geometry,
                Material = mesh.Material,
                IndexCount = mesh.Mesh.Triangles.Length,
                Place = mesh.Places == null ? mesh.Place : Matrix4.Identity,
                Places = mesh.Places,
                Distance = view.DistanceTo(mesh.Place.Point(mesh.Mesh.Bounds.Center)),
            }, mesh.Material, opaque, transparent);
        }

        if (meshes.LineCount > 0)
        {
            Material material = graphics.MaterialOf("UI/Unlit/Transparent");
            transparent.Add(new() { Geometry = meshes.Lines, Material = material, IndexCount = meshes.LineCount * 2, Order = int.MaxValue });
        }
    }

    private static void Add(DrawItem item, Material material, DrawList opaque, DrawList transparent)
    {
        item.Material = material;
        item.Queue = material.Queue;
        (item.Queue <= LastOpaque ? opaque : transparent).Add(item);
    }

    private void Draw(in CameraView view, GraphicsCard card, DrawList opaque, DrawList transparent)
    {
        Camera camera = view.Camera;
        TargetTexture target = camera.Target is { } own && own != null ? own : graphics.Surface;
        TargetTexture? depth = target.DepthBits > 0 || target.IsDepth ? null : graphics.Targets.Rent(target.Width, target.Height, 24, PixelFormat.Rgba8);
        target.Bind(card, depth);
        card.Clear(camera.ClearsColor ? camera.Background : null, depth: true);
        graphics.SetCamera(view.View, view.Projection, view.Position);
        lights.Set(view);
        opaque.Draw(graphics, SortOrder.Opaque, Tags);
        transparent.Draw(graphics, SortOrder.Transparent, Tags);
        if (depth != null)
            graphics.Targets.GiveBack(depth);
    }
}
