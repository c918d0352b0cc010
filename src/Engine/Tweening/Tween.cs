using Engine.Scene;

namespace Engine.Tweening;

/// <summary>A value on its way from one to another over time. It starts by itself.</summary>
public sealed class Tween
{
    private Tween() { }

    /// <summary>Whether it goes by the machine's time instead of the game's.</summary>
    public bool Unscaled { get; set; }

    /// <summary>Whether it stays usable after its end.</summary>
    public bool KeepAtEnd { get; set; }

    /// <summary>Turns the share of the time into the share of the way.</summary>
    public Func<float, float> Ease { get; set; } = static t => t * (2 - t);

    /// <summary>Whether it is on its way.</summary>
    public bool IsPlaying => false;

    /// <summary>A number.</summary>
    public static Tween Value(float from, float to, float seconds, Action<float> set) => new();

    /// <summary>A whole number.</summary>
    public static Tween Value(int from, int to, float seconds, Action<int> set) => new();

    /// <summary>A colour.</summary>
    public static Tween Value(Color from, Color to, float seconds, Action<Color> set) => new();

    /// <summary>The scale of a transform.</summary>
    public static Tween Scale(Transform t, Vector3 to, float seconds) => new();

    /// <summary>Lets the scale swing around where it is.</summary>
    public static Tween PunchScale(Transform t, Vector3 punch, float seconds, int vibrations, float elasticity) => new();

    /// <summary>Adds what happens at the end.</summary>
    public Tween OnEnd(Action done) => this;

    /// <summary>Runs on towards the end.</summary>
    public void PlayForward() { }

    /// <summary>Runs back towards the start.</summary>
    public void PlayBackward() { }

    /// <summary>Stands still.</summary>
    public void Pause() { }

    /// <summary>Runs again from the start.</summary>
    public void Restart() { }

    /// <summary>Ends it for good; nothing more is called.</summary>
    public void Kill() { }
}
