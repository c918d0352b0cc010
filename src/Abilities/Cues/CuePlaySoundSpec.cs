using Engine.Audio;

namespace GAS.Runtime;

public class CuePlaySoundSpec(CuePlaySound cue, GameplayCueParameters parameters) : GameplayCueDurationalSpec<CuePlaySound>(cue, parameters)
{
    protected AudioEmitter? _audioSource;

    public override void SetSpeed(float speed) { }

    public override void OnAdd()
    {
        _audioSource = CueAudio.Begin(_audioSource, Owner!, cue.isAttachToOwner, "SoundRoot");
        _audioSource.Clip = cue.soundEffect;
        _audioSource.Play();
    }

    public override void OnRemove()
    {
        // A later cue may have taken over the owner's emitter.
        if (!cue.isAttachToOwner || _audioSource?.Clip == cue.soundEffect)
            CueAudio.End(_audioSource, cue.isAttachToOwner);
    }

    public override void OnGameplayEffectActivate() { }

    public override void OnGameplayEffectDeactivate() { }

    public override void OnTick() { }
}
