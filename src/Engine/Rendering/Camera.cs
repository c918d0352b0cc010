using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Renders the scene to the screen or to a render target, looking along its transform's +z axis.</summary>
[OnePerObject]
public sealed class Camera : Component
{
    private float? aspect;

    /// <summary>The first enabled camera tagged "MainCamera"; null when there is none.</summary>
    public static Camera? Main
    {
        get
        {
            CreationList<Camera> cameras = Module<RenderLists>.Current.Cameras;
            for (int i = 0; i < cameras.Count; i++)
            {
                if (cameras[i].OrNull() is { SceneObject.Tag: "MainCamera" } camera)
                    return camera;
            }

            return null;
        }
    }

    /// <summary>The vertical field of view in degrees.</summary>
    public float FieldOfView { get; set; } = 60;
    /// <summary>The distance of the near clip plane.</summary>
    public float Near { get; set; } = 0.3f;
    /// <summary>The distance of the far clip plane.</summary>
    public float Far { get; set; } = 1000;
    /// <summary>Width divided by height; follows the target until it is set.</summary>
    public float Aspect { get => aspect ?? (float)PixelWidth / Math.Max(1, PixelHeight); set => aspect = value; }
    /// <summary>Half the height of an orthographic camera's view, in world units.</summary>
    public float HalfHeight { get; set; } = 5;
    /// <summary>The draw order: cameras with a lower depth draw first.</summary>
    public float Depth { get; set; }
    /// <summary>Uses an orthographic instead of a perspective projection.</summary>
    public bool Orthographic { get; set; }
    /// <summary>Whether the target is cleared to <see cref="Background"/> first. The depth buffer is always cleared.</summary>
    public bool ClearsColor { get; set; } = true;
    /// <summary>The clear colour.</summary>
    public Color Background { get; set; } = Color.Black;
    /// <summary>The layers to draw; by default all except "UIHide".</summary>
    public LayerSet Shows { get; set; }
    /// <summary>The render target; null for the screen.</summary>
    public TargetTexture? Target { get; set; }
    /// <summary>The width of the render target or the screen, in pixels.</summary>
    public int PixelWidth => Target.OrNull()?.Width ?? Screen.Width;
    /// <summary>The height of the render target or the screen, in pixels.</summary>
    public int PixelHeight => Target.OrNull()?.Height ?? Screen.Height;

    /// <summary>The world-to-view matrix. In view space the camera looks along -z.</summary>
    public Matrix4 View
    {
        get
        {
            Matrix4 turned = Matrix4.Identity;
            turned[2, 2] = -1;
            return turned * Matrix4.Place(Transform.Position, Transform.Rotation, Vector3.One).Inverse;
        }
    }

    /// <summary>The view-to-clip matrix, with depth from -1 to 1.</summary>
    public Matrix4 Projection
    {
        get
        {
            Matrix4 m = default;
            float depth = Far - Near;
            if (Orthographic)
            {
                m[1, 1] = 1 / HalfHeight;
                m[2, 2] = -2 / depth;
                m[2, 3] = -(Far + Near) / depth;
                m[3, 3] = 1;
            }
            else
            {
                m[1, 1] = 1 / MathF.Tan(FieldOfView * MathF.PI / 360);
                m[2, 2] = -(Far + Near) / depth;
                m[2, 3] = -2 * Far * Near / depth;
                m[3, 2] = -1;
            }

            m[0, 0] = m[1, 1] / Aspect;
            return m;
        }
    }

    /// <summary>Where a point in the world is on the screen, in pixels from the bottom left. Z is its distance ahead, which is negative behind the camera.</summary>
    public Vector3 ToScreen(Vector3 point)
    {
        Vector3 seen = View.Point(point), place = Projection.Point(seen);
        return new((place.X + 1) / 2 * PixelWidth, (place.Y + 1) / 2 * PixelHeight, -seen.Z);
    }

    /// <summary>The world-space ray through a viewport point, from (0, 0) at the bottom left to (1, 1). Orthographic rays are parallel.</summary>
    public Ray PointRay(Vector2 viewport)
    {
        float height = Orthographic ? HalfHeight : MathF.Tan(FieldOfView * MathF.PI / 360);
        Vector3 aside = Transform.Right * ((2 * viewport.X - 1) * height * Aspect) + Transform.Up * ((2 * viewport.Y - 1) * height);
        return Orthographic ? new(Transform.Position + aside, Transform.Forward) : new(Transform.Position, Vector3.Normalize(Transform.Forward + aside));
    }

    /// <summary>
    /// Renders immediately, even when disabled. Not allowed in a render hook.
    /// Texts and images that are new or have just changed show only after <see cref="Wait.EndOfFrame"/>.
    /// </summary>
    public void Render()
    {
        ThrowIfDestroyed();
        Module<RenderLists>.Current.Draw(this);
    }

    /// <summary>The camera's purpose, by which render features can skip it.</summary>
    public CameraKind Kind { get; set; }
    /// <summary>An overlay camera draws over the previous camera's output and never clears the colour.</summary>
    public bool IsOverlay { get; set; }
    /// <summary>Selects the <see cref="Pipeline"/>: 0 uses "pipeline0", and so on.</summary>
    public int PipelineIndex { get; set; }
    /// <summary>The distance up to which shadows are drawn.</summary>
    public float MaxShadowDistance { get; set; } = 150;

    /// <summary>Gets the camera's frustum and layers for <see cref="RenderContext.Cull"/>. False when its target has no pixels.</summary>
    public bool TryGetCulling(out Culling culling)
    {
        culling = new(Projection * View, Shows);
        return PixelWidth > 0 && PixelHeight > 0;
    }

    /// <summary>Executes a command list each time this camera renders, until it is removed. The caller still owns the list.</summary>
    public void AddCommands(CameraMoment moment, CommandList commands)
    {
        ArgumentNullException.ThrowIfNull(commands);
        AfterSky.Add(commands);
    }

    /// <summary>Removes a list that was added with <see cref="AddCommands"/>.</summary>
    public void RemoveCommands(CameraMoment moment, CommandList commands) => AfterSky.Remove(commands);

    /// <summary>The command lists for <see cref="CameraMoment.AfterSky"/>, the only moment supported.</summary>
    internal List<CommandList> AfterSky { get; } = [];

    /// <summary>The target of the last frame that this camera drew since it was enabled.</summary>
    internal TargetTexture? LastDrawnTarget { get; set; }

    internal override void Attached() => Shows = new(~LayerSet.Of("UIHide").Bits);

    internal override void SwitchedOn()
    {
        LastDrawnTarget = null;
        Module<RenderLists>.Current.Cameras.Add(this);
    }

    internal override void SwitchedOff() => Module<RenderLists>.Current.Cameras.Remove(this);
}

/// <summary>The purpose of a camera.</summary>
public enum CameraKind
{
    /// <summary>A normal in-game camera.</summary>
    Game,
    /// <summary>A tool's view of the scene.</summary>
    SceneView,
    /// <summary>A tool's preview of a single asset.</summary>
    Preview,
}

/// <summary>The point in a camera's rendering at which a command list is executed.</summary>
public enum CameraMoment
{
    /// <summary>After the opaque objects and the background, before the transparent objects.</summary>
    AfterSky,
}
