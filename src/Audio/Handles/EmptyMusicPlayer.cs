namespace Tovin.NuvoAudio.Runtime;

public class EmptyMusicPlayer : EmptyAudioPlayer, IMusicPlayer
{
    IAudioPlayer IMusicPlayer.SetTransition(Transition transition, StopMode stopMode, float overrideFade) => Empty.AudioPlayer;
}
