using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Looks along its +z and draws what it sees on the screen or into a target.</summary>
[OnePerObject]
public sealed class Camera : Component
{
    private float? aspect;

    /// <summary>The first enabled camera tagged "MainCamera".</summary>
    public static Camera? Main
    {
        get
        {
            CreationList<Camera> cameras = Module<RenderLists>.Current.Cameras;
            for (int i = 0; i < cameras.Count; i++)
            {
                if (cameras[i] is { IsPendingDestroy: false, SceneObject.Tag: "MainCamera" } camera)
                    return camera;
            }

            return null;
        }
    }

    /// <summary>The angle from bottom to top, in degrees.</summary>
    public float FieldOfView { get; set; } = 60;
    /// <summary>The distance from which on it sees.</summary>
    public float Near { get; set; } = 0.3f;
    /// <summary>The distance up to which it sees.</summary>
    public float Far { get; set; } = 1000;
    /// <summary>Width divided by height; follows the target until it is set.</summary>
    public float Aspect { get => aspect ?? (float)PixelWidth / Math.Max(1, PixelHeight); set => aspect = value; }
    /// <summary>Half the height that an orthographic camera sees.</summary>
    public float HalfHeight { get; set; } = 5;
    /// <summary>Cameras draw in rising order of this.</summary>
    public float Depth { get; set; }
    /// <summary>Whether distance makes nothing smaller.</summary>
    public bool Orthographic { get; set; }
    /// <summary>Whether the background is filled; else it draws over what is there.</summary>
    public bool ClearsColor { get; set; } = true;
    /// <summary>The colour of the background.</summary>
    public Color Background { get; set; } = Color.Black;
    /// <summary>The layers that it draws: at first all but "UIHide".</summary>
    public LayerSet Shows { get; set; }
    /// <summary>Where it draws; null is the screen.</summary>
    public TargetTexture? Target { get; set; }
    /// <summary>The width of its picture.</summary>
    public int PixelWidth => Target is { } target && target != null ? target.Width : Screen.Width;
    /// <summary>The height of its picture.</summary>
    public int PixelHeight => Target is { } target && target != null ? target.Height : Screen.Height;

    /// <summary>From the world to the camera, which looks along -z there.</summary>
    public Matrix4 View
    {
        get
        {
            Matrix4 turned = Matrix4.Identity;
            turned[2, 2] = -1;
            return turned * Matrix4.Place(Transform.Position, Transform.Rotation, Vector3.One).Inverse;
        }
    }

    /// <summary>From the camera to the picture; depth is -1 to 1.</summary>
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

    /// <summary>The ray through a point of the picture, from (0, 0), bottom left, to (1, 1). An orthographic camera's rays start side by side.</summary>
    public Ray PointRay(Vector2 viewport)
    {
        float height = Orthographic ? HalfHeight : MathF.Tan(FieldOfView * MathF.PI / 360);
        Vector3 aside = Transform.Right * ((2 * viewport.X - 1) * height * Aspect) + Transform.Up * ((2 * viewport.Y - 1) * height);
        return Orthographic ? new(Transform.Position + aside, Transform.Forward) : new(Transform.Position, Vector3.Normalize(Transform.Forward + aside));
    }

    /// <summary>Draws now, also when switched off.</summary>
    public void Render()
    {
        ThrowIfDestroyed();
        Module<RenderLists>.Current.Draw(this);
    }

    /// <summary>What it is for.</summary>
    public CameraKind Kind { get; set; }
    /// <summary>Whether it draws over another camera's picture.</summary>
    public bool IsOverlay { get; set; }
    /// <summary>Which pipeline it uses.</summary>
    public int PipelineIndex { get; set; }
    /// <summary>The distance up to which shadows are drawn.</summary>
    public float MaxShadowDistance { get; set; } = 150;

    /// <summary>What it sees now, to be narrowed and given to <see cref="RenderContext.Cull"/>; false without pixels.</summary>
    public bool TryGetCulling(out Culling culling)
    {
        culling = new(Projection * View, Shows);
        return PixelWidth > 0 && PixelHeight > 0;
    }

    /// <summary>Runs commands in each of its pictures.</summary>
    public void AddCommands(CameraMoment moment, CommandList commands)
    {
        ArgumentNullException.ThrowIfNull(commands);
        AfterSky.Add(commands);
    }

    /// <summary>No longer runs them.</summary>
    public void RemoveCommands(CameraMoment moment, CommandList commands) => AfterSky.Remove(commands);

    /// <summary>What it runs after the background, the only moment there is.</summary>
    internal List<CommandList> AfterSky { get; } = [];

    internal override void Attached() => Shows = new(~LayerSet.Of("UIHide").Bits);

    internal override void SwitchedOn() => Module<RenderLists>.Current.Cameras.Add(this);

    internal override void SwitchedOff() => Module<RenderLists>.Current.Cameras.Remove(this);
}

/// <summary>What a camera is for.</summary>
public enum CameraKind
{
    /// <summary>The game.</summary>
    Game,
    /// <summary>A tool's view of the scene.</summary>
    SceneView,
    /// <summary>A small picture of one thing.</summary>
    Preview,
}

/// <summary>When a camera runs commands.</summary>
public enum CameraMoment
{
    /// <summary>After the background, before all that is transparent.</summary>
    AfterSky,
}
