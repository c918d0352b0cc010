namespace Engine.Audio;

/// <summary>A component that changes the sound of the emitters beside it.</summary>
internal interface ISoundFilter
{
    /// <summary>What does it for one emitter.</summary>
    SoundEffect MakeEffect();

    /// <summary>What that is set to.</summary>
    /// <param name="distance">How far the emitter is, as a share of its greatest distance.</param>
    EffectSettings Settings(float distance);
}
