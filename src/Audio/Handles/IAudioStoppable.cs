namespace Tovin.NuvoAudio;

public interface IAudioStoppable
{
    internal void Stop() => Stop(FadeData.UseClipSetting, null);

    internal void Stop(Action? onFinished) => Stop(FadeData.UseClipSetting, onFinished);

    internal void Stop(float fadeOut) => Stop(fadeOut, null);

    internal void Stop(float fadeOut, Action? onFinished);

    internal void Pause() => Pause(FadeData.UseClipSetting);

    internal void Pause(float fadeTime);

    internal void UnPause() => UnPause(FadeData.UseClipSetting);

    internal void UnPause(float fadeTime);
}
