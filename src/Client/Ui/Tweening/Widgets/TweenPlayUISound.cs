using Engine.Application;

/// <summary>Plays a sound on each update in which the tweened value is 1.</summary>
public sealed class TweenPlayUISound : ValueTweener<float>
{
    /// <summary>Set by the game: plays a sound by name. While it is null, nothing plays.</summary>
    public static Func<string?, int>? playInterface;

    public string? audio_name;

    static TweenPlayUISound() => App.Ended += static () => playInterface = null;

    public TweenPlayUISound() => to = 1;

    public override float value
    {
        get => Clamped(from, to, tweenFactor);
        set
        {
            if (value == 1)
                Callbacks.Run(playInterface, audio_name, static (play, name) => play(name));
        }
    }

    protected override void OnUpdate(float factor, bool isFinished) => value = Clamped(from, to, factor);
}
