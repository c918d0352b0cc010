using SharpGLTF.Schema2;

namespace Engine.Animation;

/// <summary>An animation of a <see cref="ModelFile"/>.</summary>
public sealed class ModelClip
{
    internal const int SplineSamplesPerSecond = 30;
    internal const int MaxSamplesPerSplineKey = 60;

    private const float MaxSeconds = 3600;

    private readonly Dictionary<int, BoneTrack> tracksByBone = [];
    private readonly List<float[]> keyTimes = [];

    internal ModelClip(string name, SharpGLTF.Schema2.Animation source, IReadOnlyDictionary<Node, ModelNode> nodes)
    {
        Name = name;
        Length = source.Duration;
        if (!(Length <= MaxSeconds))
            throw new InvalidDataException($"The clip \"{name}\" has a key at {Length} s; clips may last {MaxSeconds} s at most.");
        foreach (AnimationChannel channel in source.Channels)
        {
            if (channel.TargetNode != null && nodes.TryGetValue(channel.TargetNode, out ModelNode? target))
                AddChannel(channel, NameHash.Of(target.Name));
        }

        Tracks = [.. tracksByBone.Values];

        // Modelling tools count from frame 1, or wherever the action lies on their time line. Until then, each loop would stand still.
        float start = keyTimes.Count == 0 ? 0 : keyTimes.Min(static times => times[0]);
        Length -= start;
        foreach (float[] times in keyTimes)
        {
            for (int i = 0; i < times.Length; i++)
                times[i] -= start;
        }
    }

    /// <summary>The part name by which content refers to this clip.</summary>
    public string Name { get; }

    /// <summary>The duration in seconds.</summary>
    public float Length { get; }

    internal BoneTrack[] Tracks { get; }

    /// <summary>The node-to-model matrix at a time in the clip, exactly as an <see cref="Animator"/> would pose the node.</summary>
    public Matrix4 MatrixOf(ModelNode node, float seconds)
    {
        BonePose pose = tracksByBone.TryGetValue(NameHash.Of(node.Name), out BoneTrack? track) ? node.Pose.With(track, seconds) : node.Pose;
        return node.Parent == null ? pose.Matrix : MatrixOf(node.Parent, seconds) * pose.Matrix;
    }

    private KeyTrack<T> ReadKeys<T>(IAnimationSampler<T> sampler, Func<T, T> convert, Func<T, T, float, T> interpolate)
    {
        if (sampler.InterpolationMode == AnimationInterpolationMode.CUBICSPLINE)
        {
            float[] samples = SplineSampleTimes([.. sampler.GetCubicKeys().Select(key => key.Key)]);
            keyTimes.Add(samples);
            var curve = sampler.CreateCurveSampler(isolateMemory: true);
            return new(samples, [.. samples.Select(time => convert(curve.GetPoint(time)))], interpolate);
        }

        (float Time, T Value)[] keys = [.. sampler.GetLinearKeys()];
        float[] times = [.. keys.Select(key => key.Time)];
        keyTimes.Add(times);
        bool isStepped = sampler.InterpolationMode == AnimationInterpolationMode.STEP;
        return new(times, [.. keys.Select(key => convert(key.Value))], isStepped ? null : interpolate);
    }

    /// <summary>Splines become short linear segments. The limit per key keeps the memory in proportion to the file.</summary>
    private static float[] SplineSampleTimes(float[] keys)
    {
        var times = new List<float>();
        for (int i = 0; i + 1 < keys.Length; i++)
        {
            float span = keys[i + 1] - keys[i];
            int segments = Math.Clamp((int)MathF.Ceiling(span * SplineSamplesPerSecond), 1, MaxSamplesPerSplineKey);
            for (int segment = 0; segment < segments; segment++)
                times.Add(keys[i] + span * segment / segments);
        }

        return [.. times, keys[^1]];
    }

    private void AddChannel(AnimationChannel channel, int bone)
    {
        BoneTrack track = tracksByBone.GetValueOrDefault(bone) ?? new(bone, null, null, null);
        tracksByBone[bone] = channel.TargetNodePath switch
        {
            PropertyPath.translation => track with { Position = ReadKeys(channel.GetTranslationSampler(), GltfSpace.ToEngine, Vector3.Lerp) },
            PropertyPath.rotation => track with { Rotation = ReadKeys(channel.GetRotationSampler(), static q => Rotations.ToUnit(GltfSpace.ToEngine(q)), Quaternion.Slerp) },
            PropertyPath.scale => track with { Scale = ReadKeys(channel.GetScaleSampler(), static scale => scale, Vector3.Lerp) },
            _ => track,
        };
    }
}
