using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Keeps the active cameras, lights, renderers and other draw sources, and renders each frame from them.</summary>
internal sealed class RenderLists
{
    // Every five seconds, at the frame rate of a hidden window.
    private const int HiddenRedrawFrames = 100;

    // A game may load its camera after other objects.
    private const int FramesUntilWarning = 300;

    private readonly GraphicsState graphics;
    private readonly FrameMeshes meshes;
    private readonly Clocks clocks;
    private readonly DrawList overlays = new();
    private readonly List<Camera> due = [];
    private CameraRenderer? cameraRenderer;
    private int framesWithoutCamera;

    public RenderLists(GraphicsState graphics, FrameMeshes meshes, Clocks clocks, Pipelines pipelines)
    {
        this.graphics = graphics;
        this.meshes = meshes;
        this.clocks = clocks;
        Pipelines = pipelines;
        TemporaryTargets = new(this, graphics);
    }

    public CreationList<Camera> Cameras { get; } = new();
    public CreationList<Light> Lights { get; } = new();
    public CreationList<Renderer> Renderers { get; } = new();

    /// <summary>The active trails, which advance every frame even when they are not visible.</summary>
    public List<DrawnTrail> Trails { get; } = [];

    /// <summary>Sources of draw calls that aren't renderers, such as canvases.</summary>
    public List<IDrawSource> Sources { get; } = [];

    public Pipelines Pipelines { get; }
    public TemporaryTargets TemporaryTargets { get; }

    /// <summary>The renderer of the camera that is rendering right now; null outside of any.</summary>
    public CameraRenderer? CurrentRenderer { get; private set; }

    /// <summary>Renders a frame: the cameras in order of depth, then the screen overlays.</summary>
    public void Draw()
    {
        Cameras.Compact();
        Lights.Compact();
        Renderers.Compact();
        foreach (DrawnTrail trail in Trails)
            trail.Advance(clocks.Now);
        graphics.BeginFrame();
        due.Clear();
        for (int i = 0; i < Cameras.Count; i++)
        {
            if (Cameras[i].OrNull() is { } camera && IsDue(camera))
                Insert(camera);
        }

        foreach (Camera camera in due)
        {
            // A hook of an earlier camera may have disabled or destroyed this one.
            if (camera == null || !camera.IsAwake)
                continue;
            camera.LastDrawnTarget = camera.Target;
            Draw(camera);
        }

        meshes.EndFrame();
        // The UI needs no camera.
        framesWithoutCamera = Cameras.Count == 0 && Renderers.Count > 0 ? framesWithoutCamera + 1 : 0;
        if (framesWithoutCamera == FramesUntilWarning && graphics.HasContext)
            Log.Warning("The scene's objects can't be seen, because no camera is enabled: add a Camera to an object.");
        if (!graphics.HasContext || !graphics.NeedsScreenImage)
            return;
        AddFromSources(null, overlays);
        DrawOnScreen(overlays);
        overlays.Clear();
    }

    /// <summary>Renders one camera. Logs an error while another one renders.</summary>
    public void Draw(Camera camera)
    {
        if (CurrentRenderer != null)
        {
            Log.Error($"\"{camera.Name}\" can't render, because a camera is already rendering: call Render in OnFrame or OnLateFrame.", camera);
            return;
        }

        framesWithoutCamera = 0;
        CurrentRenderer = cameraRenderer ??= new(this, graphics, meshes, clocks);
        try
        {
            CurrentRenderer.Draw(camera);
        }
        catch (Exception e)
        {
            Log.Exception(e, camera);
        }

        CurrentRenderer = null;
        TemporaryTargets.EndCamera();
    }

    /// <summary>Draws a list on top of the screen's content, in pixel coordinates.</summary>
    public void DrawOnScreen(DrawList list)
    {
        if (graphics.DrawContext is not { } drawContext || list.Count == 0)
            return;
        TargetTexture surface = graphics.Surface;
        drawContext.SetTarget(surface, null);
        Matrix4 projection = Matrix4.Identity;
        projection[0, 0] = 2f / surface.Width;
        projection[1, 1] = 2f / surface.Height;
        projection[0, 3] = projection[1, 3] = -1;
        // Flatten z, so that elements rotated out of the screen plane are never clipped.
        projection[2, 2] = 0;
        drawContext.SetCamera(Matrix4.Identity, projection, default);
        list.Draw(drawContext, SortOrder.Transparent, CameraRenderer.DefaultSettings(SortOrder.Transparent));
    }

    /// <summary>Collects the sources' draw calls for a camera, or their screen overlays when the camera is null.</summary>
    public void AddFromSources(Camera? camera, DrawList list)
    {
        foreach (IDrawSource source in Sources)
        {
            try
            {
                if (camera is null)
                    source.AddOverlays(list);
                else
                    source.AddTo(camera, list);
            }
            catch (Exception e)
            {
                Log.Exception(e, source);
            }
        }
    }

    /// <summary>
    /// While the window is hidden, a camera with a render target draws in its first frame, since the game may read that image back.
    /// After that it only refreshes the target now and then.
    /// </summary>
    private bool IsDue(Camera camera) =>
        graphics.NeedsScreenImage
        || (camera.Target != null && (!ReferenceEquals(camera.Target, camera.LastDrawnTarget) || clocks.Frame % HiddenRedrawFrames == 0));

    private void Insert(Camera camera)
    {
        int index = due.Count;
        while (index > 0 && due[index - 1].Depth > camera.Depth)
            index--;
        due.Insert(index, camera);
    }
}
