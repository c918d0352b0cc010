using Engine.Application;

namespace Outpost;

/// <summary>Turns its object steadily about its own axes: the windmill's sails, and the pivots around which boats and hero move.</summary>
public sealed class Spin : StageBehaviour
{
    public Vector3 DegreesPerSecond;

    protected override void OnFrame() =>
        Transform.LocalRotation = Quaternion.Normalize(Transform.LocalRotation * Rotations.FromEuler(DegreesPerSecond * Time.Delta));
}
