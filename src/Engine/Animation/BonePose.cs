using Engine.Scene;

namespace Engine.Animation;

/// <summary>The position, rotation and scale of a bone relative to its parent.</summary>
public readonly record struct BonePose(Vector3 Position, Quaternion Rotation, Vector3 Scale)
{
    /// <summary>Transforms from the bone's space to its parent's.</summary>
    public Matrix4 Matrix => Matrix4.Place(Position, Rotation, Scale);

    internal static BonePose Of(Transform transform)
    {
        var (position, rotation, scale) = transform.OwnPose;
        return new(position, rotation, scale);
    }

    internal static BonePose Lerp(in BonePose from, in BonePose to, float t) =>
        new(Vector3.Lerp(from.Position, to.Position, t), Quaternion.Slerp(from.Rotation, to.Rotation, t), Vector3.Lerp(from.Scale, to.Scale, t));

    /// <summary>This pose with the channels that a track keys replaced by their values at a time.</summary>
    internal BonePose With(BoneTrack track, float time) =>
        new(track.Position?.At(time) ?? Position, track.Rotation?.At(time) ?? Rotation, track.Scale?.At(time) ?? Scale);
}
