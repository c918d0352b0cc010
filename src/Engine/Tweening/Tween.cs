using Engine.Application;
using Engine.Scene;

namespace Engine.Tweening;

/// <summary>A value on its way from one to another over time. It starts by itself.</summary>
public sealed class Tween
{
    private static readonly Func<float, float> slowing = static t => t * (2 - t);

    private readonly float seconds;
    private readonly Action<float> apply;
    private readonly Transform? target;
    private Action? done;
    private float position;
    private bool isBackward, isDead;

    private Tween(float seconds, Action<float> apply, Transform? target = null)
    {
        (this.seconds, this.apply, this.target) = (seconds, apply, target);
        Play();
    }

    /// <summary>Whether it goes by the machine's time instead of the game's.</summary>
    public bool Unscaled { get; set; }

    /// <summary>Whether it stays usable after its end.</summary>
    public bool KeepAtEnd { get; set; }

    /// <summary>Turns the share of the time into the share of the way.</summary>
    public Func<float, float> Ease { get; set; } = slowing;

    /// <summary>Whether it is on its way.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>Whether the list of running tweens holds it.</summary>
    internal bool IsListed { get; set; }

    /// <summary>A number.</summary>
    public static Tween Value(float from, float to, float seconds, Action<float> set)
    {
        ArgumentNullException.ThrowIfNull(set);
        return new(seconds, share => set(share == 1 ? to : from + (to - from) * share));
    }

    /// <summary>A whole number.</summary>
    public static Tween Value(int from, int to, float seconds, Action<int> set)
    {
        ArgumentNullException.ThrowIfNull(set);
        return new(seconds, share => set(share == 1 ? to : (int)Math.Round(from + ((double)to - from) * share)));
    }

    /// <summary>A colour.</summary>
    public static Tween Value(Color from, Color to, float seconds, Action<Color> set)
    {
        ArgumentNullException.ThrowIfNull(set);
        return new(seconds, share => set(share == 1 ? to
            : new Color(from.R + (to.R - from.R) * share, from.G + (to.G - from.G) * share, from.B + (to.B - from.B) * share, from.A + (to.A - from.A) * share)));
    }

    /// <summary>The scale of a transform, from what it is when the tween begins to run.</summary>
    public static Tween Scale(Transform t, Vector3 to, float seconds)
    {
        ArgumentNullException.ThrowIfNull(t);
        Vector3? start = null;
        return new(seconds, share =>
        {
            Vector3 from = start ??= t.LocalScale;
            t.LocalScale = share == 1 ? to : from + (to - from) * share;
        }, t);
    }

    /// <summary>Lets the scale swing around where it is, ever less; elasticity, from 0 to 1, is how far it swings to the other side.</summary>
    public static Tween PunchScale(Transform t, Vector3 punch, float seconds, int vibrations, float elasticity)
    {
        ArgumentNullException.ThrowIfNull(t);
        Vector3? start = null;
        return new(seconds, share =>
        {
            Vector3 from = start ??= t.LocalScale;
            float swing = MathF.Sin(share * Math.Max(1, vibrations) * MathF.PI) * (1 - share);
            t.LocalScale = share is 0 or 1 ? from : from + punch * (swing < 0 ? swing * elasticity : swing);
        }, t);
    }

    /// <summary>Adds what happens at the end.</summary>
    public Tween OnEnd(Action done)
    {
        this.done += done;
        return this;
    }

    /// <summary>Runs on towards the end.</summary>
    public void PlayForward()
    {
        isBackward = false;
        if (position < seconds)
            Play();
    }

    /// <summary>Runs back towards the start.</summary>
    public void PlayBackward()
    {
        isBackward = true;
        if (position > 0)
            Play();
    }

    /// <summary>Stands still.</summary>
    public void Pause() => IsPlaying = false;

    /// <summary>Runs again from the start.</summary>
    public void Restart()
    {
        isBackward = false;
        position = 0;
        Play();
    }

    /// <summary>Ends it for good; nothing more is called.</summary>
    public void Kill()
    {
        isDead = true;
        IsPlaying = false;
    }

    internal void Step(float delta)
    {
        if (!IsPlaying)
            return;
        if (target is { IsPendingDestroy: true })
        {
            Kill();
            return;
        }

        position = isBackward ? position - delta : position + delta;
        if (isBackward ? position > 0 : position < seconds)
        {
            apply(Ease(position / seconds));
            return;
        }

        position = isBackward ? 0 : seconds;
        IsPlaying = false;
        try
        {
            apply(isBackward ? 0 : 1);
        }
        finally
        {
            // The setter may have killed it, or sent it on another way.
            if (!isDead && !IsPlaying)
            {
                isDead = !KeepAtEnd;
                if (!isBackward)
                    Callbacks.Run(done);
            }
        }
    }

    private void Play()
    {
        if (isDead)
            return;
        IsPlaying = true;
        if (IsListed)
            return;
        IsListed = true;
        Module<TweenList>.Current.Add(this);
    }
}
