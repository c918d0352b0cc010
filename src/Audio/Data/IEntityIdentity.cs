namespace Tovin.NuvoAudio.Data;

public interface IEntityIdentity
{
    string? ID { get; }

    string? Name { get; }

    NuvoAudioType AudioType { get; }

    /// <summary>False, with a log entry, when the id or a clip is missing.</summary>
    bool Validate();
}
