using Engine.Audio;

namespace GAS.Runtime;

/// <summary>Plays a sound.</summary>
public class CuePlaySound : GameplayCueDurational
{
    public SoundClip? soundEffect;

    /// <summary>If true, plays on the owner's emitter; otherwise on a temporary object at the owner's position.</summary>
    public bool isAttachToOwner = true;

    public override GameplayCueDurationalSpec CreateSpec(GameplayCueParameters parameters) => new CuePlaySoundSpec(this, parameters);
}
