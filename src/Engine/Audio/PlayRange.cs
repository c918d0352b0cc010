namespace Engine.Audio;

/// <summary>The part of a clip that an emitter plays. The default is the whole clip. Lengths are in the clip's sample frames.</summary>
/// <param name="CutAtStart">The frames before the range.</param>
/// <param name="CutAtEnd">The frames after the range.</param>
public readonly record struct PlayRange(int CutAtStart, int CutAtEnd)
{
    /// <summary>Plays the range again and again without a gap, with its fades. <see cref="AudioEmitter.Loop"/> repeats it without them.</summary>
    public bool Repeats { get; init; }

    /// <summary>The fade-in of the first pass.</summary>
    public RangeFade FirstFadeIn { get; init; }

    /// <summary>The fade-in of each repetition.</summary>
    public RangeFade FadeIn { get; init; }

    /// <summary>The fade-out that ends with the range. It is shortened when playback is already closer to the end.</summary>
    public RangeFade FadeOut { get; init; }
}

/// <summary>A fade at the edge of a <see cref="PlayRange"/>.</summary>
/// <param name="Ease">Maps the progress of the fade to that of the gain, both from 0 to 1. The audio thread calls it, so it must have no side effects.</param>
public readonly record struct RangeFade(float Frames, Func<float, float> Ease);
