namespace Tovin.NuvoAudio.Runtime;

/// <summary>A value of a player, such as a factor of its volume, that moves towards a target.</summary>
public class Fader(float value, IAudioBus bus)
{
    private float origin = value;
    private (float Elapsed, float Time, Ease Ease)? fade;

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
        fade = null;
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

    /// <summary>Begins a fade that <see cref="Step"/> advances. It replaces a running one.</summary>
    /// <param name="ease">By default that of the sound manager for this direction.</param>
    public void FadeTo(float value, float fadeTime, Ease? ease = null)
    {
        if (fadeTime <= 0)
        {
            Complete(value);
            return;
        }

        SetTarget(value);
        fade = (0, fadeTime, ease ?? (value > Current ? SoundManager.FadeInEase : SoundManager.FadeOutEase));
        Step();
    }

    /// <summary>Advances the fade that <see cref="FadeTo"/> has begun. To be called each frame.</summary>
    public void Step()
    {
        if (fade is var (elapsed, time, ease) && Update(ref elapsed, time, ease))
            fade = (elapsed, time, ease);
        else
            fade = null;
    }

    /// <summary>Takes over the value and the running fade of another fader.</summary>
    public void Continue(Fader other)
    {
        (origin, Current, Target, fade) = (other.origin, other.Current, other.Target, other.fade);
        bus.UpdateVolume();
    }
}
