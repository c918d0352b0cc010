using Engine.Application;
using Engine.Rendering;
using SceneOrnament.TileRenderer;

namespace Outpost;

/// <summary>Holds a slanted camera over a point of the ground. It looks down more steeply the higher it is.</summary>
public sealed class MapCamera : StageBehaviour
{
    private const float MinHeight = 22, MaxHeight = 190, LowPitch = 32.5f, HighPitch = 58, MaxReach = 135, ZoomSpeed = 10;

    public Vector2 Focus;
    public float Height = 40;

    private float targetHeight;

    public Camera Camera => SceneObject.Get<Camera>()!;

    /// <summary>From the camera to its focus.</summary>
    public float Distance => Height / -Transform.Forward.Y;

    /// <summary>Moves the map so that the ground under one viewport point comes to lie under another.</summary>
    public void Drag(Vector2 from, Vector2 to)
    {
        Vector3 shift = GroundAt(from) - GroundAt(to);
        Focus += new Vector2(shift.X, shift.Z);
        Focus *= Math.Min(1, MaxReach / Focus.Length());
        Place();
    }

    /// <summary>Positive steps zoom in.</summary>
    public void Zoom(float steps) => targetHeight = Math.Clamp(targetHeight * MathF.Pow(0.85f, steps), MinHeight, MaxHeight);

    protected override void OnCreated()
    {
        targetHeight = Height;
        Place();
    }

    protected override void OnFrame()
    {
        // The easing has to end: ornaments and shadow cache save their work only under a camera that stands exactly still.
        if (Math.Abs(Height - targetHeight) < 0.05f)
            return;
        Height = float.Lerp(targetHeight, Height, MathF.Exp(-ZoomSpeed * Time.UnscaledDelta));
        Place();
    }

    private void Place()
    {
        Transform.Angles = new(float.Lerp(LowPitch, HighPitch, (Height - MinHeight) / (MaxHeight - MinHeight)), 0, 0);
        Transform.Position = new Vector3(Focus.X, 0, Focus.Y) - Transform.Forward * Distance;
    }

    // A drag can leave the view and point above the horizon.
    private Vector3 GroundAt(Vector2 viewport) => TileUtils.GetPointAtHeight(Camera.PointRay(viewport with { Y = Math.Min(viewport.Y, 1) }), 0);
}
