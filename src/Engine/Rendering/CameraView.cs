namespace Engine.Rendering;

/// <summary>A camera's matrices and position, computed once per render.</summary>
internal readonly struct CameraView
{
    private readonly Vector3 forward;

    public CameraView(Camera camera)
    {
        Camera = camera;
        View = camera.View;
        Projection = camera.Projection;
        Position = camera.Transform.Position;
        forward = camera.Transform.Forward;
        ClipToView = Projection.Inverse;
    }

    public Camera Camera { get; }
    public Matrix4 View { get; }
    public Matrix4 Projection { get; }
    public Matrix4 ClipToView { get; }
    public Vector3 Position { get; }

    public float DistanceTo(Vector3 point) => Vector3.Dot(point - Position, forward);
}
