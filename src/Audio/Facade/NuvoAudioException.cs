namespace Tovin.NuvoAudio;

/// <summary>Thrown when the audio manager is used before <see cref="SoundManagerLoader.Init"/> has completed.</summary>
public class NuvoAudioException(string message) : Exception(message);
