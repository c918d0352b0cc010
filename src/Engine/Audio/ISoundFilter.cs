namespace Engine.Audio;

/// <summary>A component that applies an effect to the emitters on the same object.</summary>
internal interface ISoundFilter
{
    /// <summary>Creates the audio thread's effect instance for one emitter.</summary>
    SoundEffect MakeEffect();

    /// <summary>The effect's parameters for this frame.</summary>
    /// <param name="distance">The emitter's distance from the listener, divided by its maximum distance.</param>
    EffectSettings Settings(float distance);
}
