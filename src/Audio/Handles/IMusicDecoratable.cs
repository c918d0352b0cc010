namespace Tovin.NuvoAudio;

public interface IMusicDecoratable
{
    internal IMusicPlayer AsBGM();
}
