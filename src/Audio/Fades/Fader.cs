using System.Collections;

namespace Tovin.NuvoAudio.Runtime;

/// <summary>One factor of a player's volume, moving towards a target.</summary>
public class Fader(float value, IAudioBus bus)
{
    private float origin = value;
    private Routine? coroutine;

    public float Current { get; private set; } = value;

    public float Target { get; private set; } = value;

    public bool IsFading => !Numbers.Near(Current, Target);

    public void SetTarget(float value)
    {
        origin = Current;
        Target = value;
    }

    /// <summary>Stops a running fade and jumps to the value.</summary>
    public void Complete(float value, bool updateBus = true)
    {
        StopCoroutine();
        Current = value;
        Target = value;
        if (updateBus)
            bus.UpdateVolume();
    }

    /// <summary>Advances a fade by one frame; false once it is over. Without a fade time it jumps to the target, and the caller must write it.</summary>
    public bool Update(ref float elapsed, float fadeTime, Ease ease)
    {
        if (fadeTime <= 0 || origin == Target)
        {
            Current = Target;
            return false;
        }

        if (elapsed >= fadeTime)
        {
            Complete(Target);
            return false;
        }

        Current = ease.Interpolate(origin, Target, elapsed / fadeTime);
        bus.UpdateVolume();
        elapsed += Utility.GetDeltaTime();
        return true;
    }

    /// <summary>Fades on the sound manager, so that the fade also runs while the player is paused. It replaces a running fade.</summary>
    public void FadeTo(float value, float fadeTime)
    {
        if (fadeTime <= 0)
        {
            Complete(value);
            return;
        }

        SetTarget(value);
        Ease ease = value > Current ? SoundManager.FadeInEase : SoundManager.FadeOutEase;
        SoundManager.Instance.StartCoroutineAndReassign(Fade(fadeTime, ease), ref coroutine);
    }

    public void StopCoroutine()
    {
        if (coroutine == null)
            return;
        SoundManager.Current.SafeStopCoroutine(coroutine);
        coroutine = null;
    }

    private IEnumerator Fade(float fadeTime, Ease ease)
    {
        float elapsed = 0;
        while (Update(ref elapsed, fadeTime, ease))
            yield return null;
    }
}
