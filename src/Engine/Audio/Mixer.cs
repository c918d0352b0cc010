using Engine.Scene;

namespace Engine.Audio;

/// <summary>Groups that sounds flow through, and named values that set them.</summary>
public sealed class Mixer : EngineObject
{
    internal Mixer() { }

    /// <summary>The groups whose path holds a text, in the order of the file.</summary>
    public MixerGroup[] FindGroups(string partOfPath) => [];

    /// <summary>Sets a value, in dB or Hz; false for an unknown name.</summary>
    public bool Set(string parameter, float value) => false;

    /// <summary>Reads a value as it was set; false for an unknown name.</summary>
    public bool TryGet(string parameter, out float value)
    {
        value = 0;
        return false;
    }
}
