namespace Engine.Animation;

/// <summary>The keyframes of one channel. Values between keys are interpolated, or stepped when there is no interpolation function.</summary>
internal sealed class KeyTrack<T>(float[] times, T[] values, Func<T, T, float, T>? interpolate)
{
    public T At(float time)
    {
        int next = Array.BinarySearch(times, time);
        if (next >= 0)
            return values[next];
        next = ~next;
        if (next == 0)
            return values[0];
        if (next == times.Length || interpolate == null)
            return values[next - 1];
        return interpolate(values[next - 1], values[next], (time - times[next - 1]) / (times[next] - times[next - 1]));
    }
}

/// <summary>The keyframes of the bone with this name hash. A channel that the clip doesn't animate is null.</summary>
internal sealed record BoneTrack(int Bone, KeyTrack<Vector3>? Position, KeyTrack<Quaternion>? Rotation, KeyTrack<Vector3>? Scale);
