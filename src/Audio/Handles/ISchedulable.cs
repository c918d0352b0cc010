/*
 * Schedules a play; its internal members leave other assemblies the null-tolerant extension
 * methods.
 */
namespace Tovin.NuvoAudio;

public interface ISchedulable
{
    internal IAudioPlayer SetScheduledStartTime(double dspTime);

    internal IAudioPlayer SetScheduledEndTime(double dspTime);

    internal IAudioPlayer SetDelay(float time);
}
