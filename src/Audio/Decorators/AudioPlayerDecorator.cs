namespace Tovin.NuvoAudio.Runtime;

/// <summary>A role that a play takes on. It lives as long as the play and moves with it to a successor player.</summary>
public abstract class AudioPlayerDecorator(AudioPlayer instance) : AudioPlayerInstanceWrapper(instance);
