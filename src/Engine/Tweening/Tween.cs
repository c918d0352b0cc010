using System.Runtime.CompilerServices;
using Engine.Application;
using Engine.Scene;

namespace Engine.Tweening;

/// <summary>Animates a value over time. A new tween plays automatically; its callbacks run on the main thread.</summary>
public sealed class Tween
{
    private static readonly Func<float, float> easeOutQuad = static t => t * (2 - t);

    private readonly float seconds;
    private readonly Action<float> apply;
    private readonly Transform? target;
    // Taken at the last start, because a pool may have given the target to another owner since.
    private Lease<Transform> lease;
    private Vector3 shownScale;
    private Vector3? punchedFrom;
    private Action? done;
    // The position, and the one whose value was set last: Restart rewinds without setting a value. With floats, a tween of a day would be hours off.
    private double position, shown;
    private bool isBackward, isDead;
    // Counts the starts, to notice when a callback has started the next run.
    private int runs;

    private Tween(float seconds, Action<float> apply, Transform? target = null)
    {
        // Above 0, so that the two ends of an instant tween differ and it can be played again.
        this.seconds = Math.Max(Numbers.FiniteOrZero(seconds), float.Epsilon);
        this.apply = apply;
        this.target = target;
        Play();
    }

    /// <summary>Whether the tween uses unscaled time.</summary>
    public bool Unscaled { get; set; }

    /// <summary>Whether the tween can be played again after it completes; otherwise completion kills it.</summary>
    public bool KeepAtEnd { get; set; }

    /// <summary>The easing function from normalized time to progress; quadratic ease-out by default.</summary>
    public Func<float, float> Ease { get; set; } = easeOutQuad;

    /// <summary>False once the tween is paused, completed or killed.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>Whether the tween is in the <see cref="TweenList"/>.</summary>
    internal bool IsListed { get; set; }

    /// <summary>Tweens a float and passes it to <paramref name="set"/> in each frame.</summary>
    // Preferred to the overload for integers, so that a fade from 0 to 1 doesn't jump.
    [OverloadResolutionPriority(1)]
    public static Tween Value(float from, float to, float seconds, Action<float> set)
    {
        ArgumentNullException.ThrowIfNull(set);
        return new(seconds, progress => set(progress == 1 ? to : from + (to - from) * progress));
    }

    /// <summary>
    /// Tweens an integer, rounded to the nearest, and passes it to <paramref name="set"/> in each frame.
    /// A lambda selects this overload by its parameter: <c>(int count) => …</c>.
    /// </summary>
    public static Tween Value(int from, int to, float seconds, Action<int> set)
    {
        ArgumentNullException.ThrowIfNull(set);
        return new(seconds, progress => set(progress == 1 ? to : (int)Math.Round(from + ((double)to - from) * progress)));
    }

    /// <summary>Tweens a colour and passes it to <paramref name="set"/> in each frame.</summary>
    public static Tween Value(Color from, Color to, float seconds, Action<Color> set)
    {
        ArgumentNullException.ThrowIfNull(set);
        return new(seconds, progress => set(progress == 1 ? to
            : new Color(from.R + (to.R - from.R) * progress, from.G + (to.G - from.G) * progress,
                from.B + (to.B - from.B) * progress, from.A + (to.A - from.A) * progress)));
    }

    /// <summary>
    /// Tweens a transform's local scale, starting from its value at the first step. Destroying the transform or returning it to its pool ends the tween.
    /// </summary>
    public static Tween Scale(Transform t, Vector3 to, float seconds)
    {
        ArgumentNullException.ThrowIfNull(t);
        Vector3? start = null;
        return new(seconds, progress =>
        {
            Vector3 from = start ??= t.LocalScale;
            t.LocalScale = progress == 1 ? to : from + (to - from) * progress;
        }, t);
    }

    /// <summary>Oscillates the local scale around its current value with a decaying amplitude. Elasticity, 0 to 1, scales the negative swings.</summary>
    public static Tween PunchScale(Transform t, Vector3 punch, float seconds, int vibrations, float elasticity)
    {
        ArgumentNullException.ThrowIfNull(t);
        Tween self = null!;
        return self = new(seconds, progress =>
        {
            Vector3 from = self.punchedFrom ??= ScaleWithoutPunch(t);
            float swing = MathF.Sin(progress * Math.Max(1, vibrations) * MathF.PI) * (1 - progress);
            t.LocalScale = progress is 0 or 1 ? from : from + punch * (swing < 0 ? swing * elasticity : swing);
        }, t);
    }

    /// <summary>Adds a callback that is invoked when forward playback completes.</summary>
    public Tween OnEnd(Action done)
    {
        this.done += done;
        return this;
    }

    /// <summary>Plays from the current position towards the end.</summary>
    public void PlayForward()
    {
        isBackward = false;
        if (position < seconds)
            Play();
    }

    /// <summary>Plays from the current position back to the start.</summary>
    public void PlayBackward()
    {
        isBackward = true;
        if (position > 0 || shown > 0)
            Play();
    }

    /// <summary>Stops at the current position.</summary>
    public void Pause() => IsPlaying = false;

    /// <summary>Plays forward from the start.</summary>
    public void Restart()
    {
        isBackward = false;
        position = 0;
        Play();
    }

    /// <summary>Stops the tween permanently; no further callbacks are invoked.</summary>
    public void Kill()
    {
        isDead = true;
        IsPlaying = false;
        done = null;
    }

    internal void Step(float delta)
    {
        if (!IsPlaying)
            return;
        if (target is not null && lease.Value is null)
        {
            LeaveTarget();
            return;
        }

        position = isBackward ? position - delta : position + delta;
        if (isBackward ? position > 0 : position < seconds)
        {
            shown = position;
            apply(Ease((float)(position / seconds)));
            shownScale = target?.LocalScale ?? default;
            return;
        }

        position = shown = isBackward ? 0 : seconds;
        IsPlaying = false;
        int run = runs;
        try
        {
            apply(isBackward ? 0 : 1);
        }
        finally
        {
            // The setter may have killed or restarted the tween.
            if (!isDead && run == runs)
            {
                isDead = !KeepAtEnd;
                if (!isBackward)
                    Callbacks.Run(ref done);
            }
        }
    }

    // An enemy that is hit again during its punch would otherwise grow with each hit.
    private static Vector3 ScaleWithoutPunch(Transform t) =>
        Module<TweenList>.Current.Find(tween => tween.IsPlaying && tween.target == t && tween.punchedFrom != null)?.punchedFrom ?? t.LocalScale;

    /// <summary>Kills the tween, or only rewinds it if <see cref="KeepAtEnd"/> is set: a script of the target then starts it for the next owner.</summary>
    private void LeaveTarget()
    {
        // Nobody else would put back a scale that was left half-way. Another one is the next owner's.
        if (target.OrNull()?.LocalScale == shownScale)
            apply(0);
        if (!KeepAtEnd || target is { IsPendingDestroy: true })
            Kill();
        IsPlaying = false;
        position = shown = 0;
    }

    private void Play()
    {
        if (isDead)
            return;
        runs++;
        IsPlaying = true;
        lease = new(target);
        if (IsListed)
            return;
        IsListed = true;
        Module<TweenList>.Current.Add(this);
    }
}
