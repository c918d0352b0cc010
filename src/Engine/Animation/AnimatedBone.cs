using Engine.Scene;

namespace Engine.Animation;

/// <summary>A transform that clips move, with its rest pose. Only channels that some clip has keyed are written, so game code keeps the others.</summary>
internal sealed class AnimatedBone(int name, Transform transform, bool isRoot)
{
    private readonly Transform? parent = transform.Parent;
    private BonePose rest = BonePose.Of(transform);
    private bool hasPosition;
    private bool hasRotation;
    private bool hasScale;

    /// <summary>The name hash by which tracks find this bone.</summary>
    public int Name => name;

    public Transform Transform => transform;

    /// <summary>True for the transform of the animator's own object.</summary>
    public bool IsRoot => isRoot;

    /// <summary>The pose for channels that the playing clip doesn't key. Game code places the root, so its rest pose is its current one.</summary>
    public BonePose Rest => isRoot ? BonePose.Of(transform) : rest;

    /// <summary>Takes over the channels that a track keys; the value that a channel has at that moment is its rest value.</summary>
    public void AddChannels(BoneTrack track)
    {
        BonePose now = BonePose.Of(transform);
        rest = new(hasPosition ? rest.Position : now.Position, hasRotation ? rest.Rotation : now.Rotation, hasScale ? rest.Scale : now.Scale);
        hasPosition |= track.Position != null;
        hasRotation |= track.Rotation != null;
        hasScale |= track.Scale != null;
    }

    public void Write(in BonePose pose)
    {
        if (transform.IsRemoved)
            return;
        var (position, rotation, scale) = transform.OwnPose;
        if (hasPosition && pose.Position != position)
            transform.LocalPosition = pose.Position;
        if (hasRotation && pose.Rotation != rotation)
            transform.LocalRotation = pose.Rotation;
        if (hasScale && pose.Scale != scale)
            transform.LocalScale = pose.Scale;
    }

    /// <summary>Does nothing once the transform has another parent, where the rest pose has no meaning.</summary>
    public void RestoreRestPose()
    {
        if (!isRoot && !transform.IsPendingDestroy && ReferenceEquals(transform.Parent, parent))
            Write(rest);
    }
}
