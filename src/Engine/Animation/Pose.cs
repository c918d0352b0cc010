using Engine.Scene;

namespace Engine.Animation;

/// <summary>Where the bones of a skeleton stand in their parents.</summary>
internal sealed class Pose
{
    private (Vector3 Position, Quaternion Rotation, Vector3 Scale)[] bones = [];

    /// <summary>Takes what stands there.</summary>
    public void Read(Skeleton skeleton)
    {
        if (bones.Length != skeleton.Bones.Count)
            bones = new (Vector3, Quaternion, Vector3)[skeleton.Bones.Count];
        for (int i = 0; i < bones.Length; i++)
            bones[i] = skeleton.Bones[i].OwnPose;
    }

    public void Apply(MotionClip clip, int[] binding, float time)
    {
        for (int i = 0; i < binding.Length; i++)
        {
            if (binding[i] < 0)
                continue;
            BoneTrack track = clip.Tracks[i];
            ref var bone = ref bones[binding[i]];
            if (track.Position != null)
                bone.Position = track.Position.At(time);
            if (track.Rotation != null)
                bone.Rotation = track.Rotation.At(time);
            if (track.Scale != null)
                bone.Scale = track.Scale.At(time);
        }
    }

    /// <summary>Goes towards another pose by a share.</summary>
    public void Mix(Pose other, float share)
    {
        for (int i = 0; i < bones.Length && i < other.bones.Length; i++)
        {
            ref var bone = ref bones[i];
            var (position, rotation, scale) = other.bones[i];
            bone = (Vector3.Lerp(bone.Position, position, share), Quaternion.Slerp(bone.Rotation, rotation, share), Vector3.Lerp(bone.Scale, scale, share));
        }
    }

    /// <summary>Moves the bones that stand elsewhere; the first is the animated object itself.</summary>
    public void Write(Skeleton skeleton, bool movesRoot)
    {
        for (int i = movesRoot ? 0 : 1; i < bones.Length; i++)
        {
            var (position, rotation, scale) = bones[i];
            Transform bone = skeleton.Bones[i];
            if (bone.IsRemoved)
                continue;
            var (nowPosition, nowRotation, nowScale) = bone.OwnPose;
            if (position != nowPosition)
                bone.LocalPosition = position;
            if (rotation != nowRotation)
                bone.LocalRotation = rotation;
            if (scale != nowScale)
                bone.LocalScale = scale;
        }
    }

    /// <summary>Takes another pose; false when it belongs to other bones.</summary>
    public bool TryCopy(Pose other)
    {
        if (bones.Length != other.bones.Length)
            return false;
        other.bones.CopyTo(bones, 0);
        return true;
    }
}
