using Engine.Scene;

namespace Engine.Audio;

/// <summary>A group of a mixer.</summary>
public sealed class MixerGroup : EngineObject
{
    internal MixerGroup(Mixer mixer, string path, GroupNode node)
    {
        (Mixer, Path, Node) = (mixer, path, node);
        Name = path[(path.LastIndexOf('/') + 1)..];
    }

    /// <summary>Its place among the groups, such as "Master/Main".</summary>
    public string Path { get; }

    /// <summary>The mixer that it is part of.</summary>
    public Mixer Mixer { get; }

    internal GroupNode Node { get; }
}
