using Engine.Application;

/// <summary>Plays a sound whenever it is at 1.</summary>
public sealed class TweenPlayUISound : ValueTweener<float>
{
    /// <summary>The game's way to play a sound by name; unset, nothing is heard.</summary>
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
                playInterface?.Invoke(audio_name);
        }
    }

    protected override void OnUpdate(float factor, bool isFinished) => value = Clamped(from, to, factor);
}
