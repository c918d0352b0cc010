namespace Tovin.NuvoAudio.Runtime;

/// <summary>The shared handles that do nothing, returned for a play that could not start or has ended.</summary>
public static class Empty
{
    public static readonly IAudioPlayer AudioPlayer = new EmptyAudioPlayer();
    public static readonly IMusicPlayer MusicPlayer = new EmptyMusicPlayer();
    public static readonly IAudioSourceProxy AudioSource = new EmptyAudioSourceProxy();
    public static readonly IPlayerEffect DominatorPlayer = new EmptyDominator();
}
