namespace Tovin.NuvoAudio.Runtime;

public interface IPlayable
{
    void Play();
}
