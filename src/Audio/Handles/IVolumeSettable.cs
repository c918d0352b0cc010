/*
 * Sets a play's gain; other assemblies go through the SetVolume extensions.
 */
namespace Tovin.NuvoAudio;

public interface IVolumeSettable
{
    internal IAudioPlayer SetVolume(float vol, float fadeTime);
}
