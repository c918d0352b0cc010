namespace Engine.Animation;

/// <summary>A local pose for each animated bone of a skeleton.</summary>
internal sealed class Pose
{
    private BonePose[] bones = [];

    public void SetToRest(Skeleton skeleton)
    {
        Resize(skeleton);
        for (int i = 0; i < bones.Length; i++)
            bones[i] = skeleton.Bones[i]?.Rest ?? default;
    }

    /// <summary>Copies the poses that the transforms have now.</summary>
    public void Read(Skeleton skeleton)
    {
        Resize(skeleton);
        for (int i = 0; i < bones.Length; i++)
            bones[i] = skeleton.Bones[i] is { } bone ? BonePose.Of(bone.Transform) : default;
    }

    /// <summary>Copies an earlier pose of the same skeleton; bones that were bound since keep their values.</summary>
    public void CopyFrom(Pose earlier) => earlier.bones.CopyTo(bones, 0);

    public void Apply(MotionClip clip, int[] binding, float time)
    {
        for (int i = 0; i < binding.Length; i++)
        {
            if (binding[i] >= 0)
                bones[binding[i]] = bones[binding[i]].With(clip.Tracks[i], time);
        }
    }

    /// <summary>Blends towards another pose of the same skeleton.</summary>
    public void Mix(Pose other, float weight)
    {
        for (int i = 0; i < bones.Length; i++)
            bones[i] = BonePose.Lerp(bones[i], other.bones[i], weight);
    }

    public void Write(Skeleton skeleton, bool movesRoot)
    {
        for (int i = 0; i < bones.Length; i++)
        {
            if (skeleton.Bones[i] is { } bone && (movesRoot || !bone.IsRoot))
                bone.Write(bones[i]);
        }
    }

    private void Resize(Skeleton skeleton)
    {
        if (bones.Length != skeleton.Bones.Count)
            bones = new BonePose[skeleton.Bones.Count];
    }
}
