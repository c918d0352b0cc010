using Engine.Application;
using Engine.Scene;

namespace Engine.Audio;

/// <summary>An audio mixer: a graph of groups whose volumes and filters are controlled by named parameters.</summary>
public sealed class Mixer : EngineObject
{
    private readonly Dictionary<string, int> names;
    private readonly List<MixerGroup> groups = [];

    internal Mixer(Dictionary<string, int> names, float[] values, MixerGraph graph)
    {
        this.names = names;
        Values = values;
        Graph = graph;
        Module<AudioState>.Current.Mixers.Add(this);
    }

    internal float[] Values { get; }

    internal MixerGraph Graph { get; }

    /// <summary>The groups whose path contains the given text, in file order.</summary>
    public MixerGroup[] FindGroups(string partOfPath)
    {
        ArgumentNullException.ThrowIfNull(partOfPath);
        return [.. groups.Where(group => group.Path.Contains(partOfPath, StringComparison.Ordinal))];
    }

    /// <summary>Sets a parameter, in dB or Hz. Returns false for an unknown name, and for NaN, which also logs a warning.</summary>
    public bool Set(string parameter, float value)
    {
        ArgumentNullException.ThrowIfNull(parameter);
        if (!names.TryGetValue(parameter, out int number))
            return false;
        if (float.IsNaN(value))
        {
            Log.Warning($"The mixer \"{Name}\" keeps its parameter \"{parameter}\": NaN is not a valid value.", this);
            return false;
        }

        Values[number] = value;
        return true;
    }

    /// <summary>Reads a parameter; returns false for an unknown name.</summary>
    public bool TryGet(string parameter, out float value)
    {
        ArgumentNullException.ThrowIfNull(parameter);
        bool isKnown = names.TryGetValue(parameter, out int number);
        value = isKnown ? Values[number] : 0;
        return isKnown;
    }

    internal MixerGroup Add(string path, GroupNode node)
    {
        var group = new MixerGroup(this, path, node);
        groups.Add(group);
        return group;
    }

    internal override void Remove()
    {
        base.Remove();
        Module<AudioState>.OrNull?.Mixers.Remove(this);
    }
}
