using Engine.Scene;

namespace Engine.Audio;

/// <summary>A bus of a mixer, which emitters select as their <see cref="AudioEmitter.Output"/>.</summary>
public sealed class MixerGroup : EngineObject
{
    internal MixerGroup(Mixer mixer, string path, GroupNode node)
    {
        Mixer = mixer;
        Path = path;
        Node = node;
        Name = path[(path.LastIndexOf('/') + 1)..];
    }

    /// <summary>The path in the mixer's hierarchy, such as "Master/Main".</summary>
    public string Path { get; }

    public Mixer Mixer { get; }

    internal GroupNode Node { get; }
}
