using Engine.Application;
using Engine.Rendering;
using QUON.Common;
using QUON.Resource;

namespace Outpost;

/// <summary>A small 3D scene with its own camera, shown inside a panel. Return the actors that stand in it before disposing it.</summary>
internal sealed class Glade : IDisposable
{
    private const int PipelineIndex = 2;

    private readonly Camera camera;
    private readonly SimpleEntity scenery;
    private readonly Vector2 framing;

    /// <param name="eye">The camera's position relative to the centre.</param>
    /// <param name="framing">Half the width and height around the centre that stay visible in a view of any shape.</param>
    public Glade(Component parent, Vector3 eye, Vector2 framing)
    {
        // Out of sight of every other camera.
        Root.Position = new(-500, 0, 0);
        scenery = SimpleEntity.Create("glade", Root.Position, parent: Root);
        AddLight(Library.Pipeline(PipelineIndex)?.Features.OfType<FasterRenderFeature>().FirstOrDefault());

        camera = new SceneObject("Camera", Root).Add<Camera>();
        camera.Transform.LocalPosition = eye;
        camera.Transform.LookAt(Root.Position + new Vector3(0, 1.15f, 0));
        camera.Background = Look.Rgb(0xB4CDEB);
        camera.Far = 100;
        camera.PipelineIndex = PipelineIndex;
        this.framing = framing / eye.Length();

        Stack frame = parent.Card();
        frame.Padding = Look.Gap / 2;
        Frame = frame;
        View = frame.Fill<CameraView>("Glade").Growing();
        View.Camera = camera;
    }

    public Transform Root { get; } = new SceneObject("Glade").Transform;

    /// <summary>The card around the view, for the panel to size.</summary>
    public Component Frame { get; }

    public CameraView View { get; }

    /// <summary>Call once a frame.</summary>
    public void FitCamera() => camera.FieldOfView = 2 * float.RadiansToDegrees(MathF.Atan(Math.Max(framing.Y, framing.X / camera.Aspect)));

    public void Dispose()
    {
        SimpleEntity.Destroy(scenery);
        if (Root != null)
            EngineObject.Destroy(Root.SceneObject);
        if (App.IsQuitting)
            return;
        // Unloaded now, so that the next visit shows what an update has brought.
        ActorManager.Instance.ClearAllUseless();
        SimpleModelResLoaderMgr.GetInstance().ClearAllUseless();
        ParticleResMgr.instance.ClearAllUseless();
    }

    private void AddLight(FasterRenderFeature? shadows)
    {
        shadows?.Publish();
        Light sun = new SceneObject("Sun", Root).Add<Light>();
        sun.Transform.Forward = -shadows?.LightDirection.AsVector3() ?? -Vector3.UnitY;
        sun.Color = Look.Rgb(0xFFF1DC);
        sun.Intensity = 0.75f;
        Light sky = new SceneObject("Sky", Root).Add<Light>();
        sky.Transform.Forward = new(-0.6f, -0.1f, 0.8f);
        sky.Color = Look.Rgb(0xC2D4FF);
        sky.Intensity = 0.35f;
    }
}
