namespace Engine.Audio;

/// <summary>Changes an effect's settings without a click: for 5 ms the effect mixes its results under the old and the new ones.</summary>
internal struct CrossFade<T> where T : struct, IEquatable<T>
{
    private bool isSet;
    private int framesLeft;

    public T From { get; private set; }

    public T To { get; private set; }

    /// <summary>The first settings apply at once. A change during a running fade is left for a later call.</summary>
    public void SetTarget(in T settings)
    {
        if (framesLeft > 0 || (isSet && To.Equals(settings)))
            return;
        From = isSet ? To : settings;
        To = settings;
        framesLeft = isSet ? Ramp.Frames : 0;
        isSet = true;
    }

    /// <summary>The weight of <see cref="From"/> in the next frame; 0 once the fade is over.</summary>
    public float Next() => framesLeft > 0 ? (float)--framesLeft / Ramp.Frames : 0;
}
