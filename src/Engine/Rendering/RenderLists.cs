using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>All that draws: cameras, lights, renderers and other sources.</summary>
internal sealed class RenderLists
{
    private readonly GraphicsState graphics;
    private readonly FrameMeshes meshes;
    private readonly CameraDrawer drawer;
    private readonly DrawList overlays = new();
    private readonly List<Camera> due = [];

    public RenderLists(GraphicsState graphics, FrameMeshes meshes, Clocks clocks)
    {
        (this.graphics, this.meshes) = (graphics, meshes);
        drawer = new(this, graphics, meshes, clocks);
    }

    public CreationList<Camera> Cameras { get; } = new();
    public CreationList<Light> Lights { get; } = new();
    public CreationList<Renderer> Renderers { get; } = new();

    /// <summary>Sources of draw calls that aren't renderers, as canvases.</summary>
    public List<IDrawSource> Sources { get; } = [];

    /// <summary>The picture of a frame: the cameras by depth, then what covers the screen.</summary>
    public void Draw()
    {
        Cameras.CloseHoles();
        Lights.CloseHoles();
        Renderers.CloseHoles();
        graphics.BeginPicture();
        due.Clear();
        for (int i = 0; i < Cameras.Count; i++)
        {
            if (Cameras[i] is { IsDoomed: false } camera)
                Insert(camera);
        }

        foreach (Camera camera in due)
            Draw(camera);
        meshes.EndFrame();
        if (!graphics.HasContext)
            return;
        foreach (IDrawSource source in Sources)
        {
            try
            {
                source.AddOverlays(overlays);
            }
            catch (Exception e)
            {
                Log.Exception(e, source);
            }
        }

        DrawOnScreen(overlays);
        overlays.Clear();
    }

    public void Draw(Camera camera)
    {
        try
        {
            drawer.Draw(camera);
        }
        catch (Exception e)
        {
            Log.Exception(e, camera);
        }
    }

    /// <summary>Draws a list on the screen over all that is there, as the debug UI does; its world is the screen in pixels.</summary>
    public void DrawOnScreen(DrawList list)
    {
        if (graphics.Card is not { } card || list.Count == 0)
            return;
        TargetTexture surface = graphics.Surface;
        surface.Bind(card);
        Matrix4 projection = Matrix4.Identity;
        projection[0, 0] = 2f / surface.Width;
        projection[1, 1] = 2f / surface.Height;
        projection[0, 3] = projection[1, 3] = -1;
        // However far a thing is turned out of the screen, it is never cut off.
        projection[2, 2] = 0;
        graphics.SetCamera(Matrix4.Identity, projection, default);
        card.IgnoresDepth = true;
        list.Draw(graphics, SortOrder.Transparent, CameraDrawer.Tags);
        card.IgnoresDepth = false;
    }

    private void Insert(Camera camera)
    {
        int place = due.Count;
        while (place > 0 && due[place - 1].Depth > camera.Depth)
            place--;
        due.Insert(place, camera);
    }
}
