namespace Engine.Animation;

/// <summary>A value that changes over the time of a clip. Between two keys it is mixed, or stays as at the first.</summary>
internal sealed class KeyTrack<T>(float[] times, T[] values, Func<T, T, float, T>? mix)
{
    public float Length => times.Length == 0 ? 0 : times[^1];

    public T At(float time)
    {
        int next = Array.BinarySearch(times, time);
        if (next >= 0)
            return values[next];
        next = ~next;
        if (next == 0)
            return values[0];
        if (next == times.Length || mix == null)
            return values[next - 1];
        return mix(values[next - 1], values[next], (time - times[next - 1]) / (times[next] - times[next - 1]));
    }
}

/// <summary>The movement of one bone in a clip.</summary>
/// <param name="Bone">The hash of its name.</param>
/// <param name="Position">Null when it stays.</param>
/// <param name="Rotation">Null when it stays.</param>
/// <param name="Scale">Null when it stays.</param>
internal sealed record BoneTrack(int Bone, KeyTrack<Vector3>? Position, KeyTrack<Quaternion>? Rotation, KeyTrack<Vector3>? Scale);
