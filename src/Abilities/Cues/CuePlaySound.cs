using Engine.Audio;

namespace GAS.Runtime;

/// <summary>Plays a sound.</summary>
public class CuePlaySound : GameplayCueDurational
{
    public SoundClip? soundEffect;

    /// <summary>Whether it comes from the owner's own emitter.</summary>
    public bool isAttachToOwner = true;

    public override GameplayCueDurationalSpec CreateSpec(GameplayCueParameters parameters) => new CuePlaySoundSpec(this, parameters);
}
