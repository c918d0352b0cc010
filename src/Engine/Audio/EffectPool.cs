namespace Engine.Audio;

/// <summary>
/// Lends effects to emitters, because delay lines are too large to be allocated for each sound. Main thread only: an effect that was returned is lent again
/// once the audio thread has applied a frame without it.
/// </summary>
internal sealed class EffectPool(SoundRenderer renderer)
{
    private const int MaxIdlePerKind = 8;

    private readonly Dictionary<Type, Stack<SoundEffect>> idle = [];
    private readonly Queue<(long Frame, Type Kind, SoundEffect Effect)> returned = [];

    /// <summary>The number of the next frame to be published, which no longer lists the effects that are returned now.</summary>
    public long NextFrame { get; set; } = 1;

    public SoundEffect Rent(ISoundFilter filter)
    {
        while (returned.TryPeek(out var free) && free.Frame <= renderer.AppliedFrame)
        {
            returned.Dequeue();
            if (!idle.TryGetValue(free.Kind, out Stack<SoundEffect>? effects))
                idle.Add(free.Kind, effects = new());
            if (effects.Count < MaxIdlePerKind)
                effects.Push(free.Effect);
        }

        if (!idle.TryGetValue(filter.GetType(), out Stack<SoundEffect>? unused) || !unused.TryPop(out SoundEffect? effect))
            return filter.MakeEffect();
        effect.Recycle();
        return effect;
    }

    public void Return(ISoundFilter filter, SoundEffect effect) => returned.Enqueue((NextFrame, filter.GetType(), effect));
}
