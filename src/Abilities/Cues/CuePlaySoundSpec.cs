using Engine.Audio;

namespace GAS.Runtime;

public class CuePlaySoundSpec : GameplayCueDurationalSpec<CuePlaySound>
{
    protected AudioEmitter? _audioSource;

    public CuePlaySoundSpec(CuePlaySound cue, GameplayCueParameters parameters) : base(cue, parameters) => MakeSource();

    public override void SetSpeed(float speed) { }

    public override void OnAdd()
    {
        MakeSource();
        _audioSource.Clip = cue.soundEffect;
        _audioSource.Play();
    }

    public override void OnRemove() => CueAudio.End(_audioSource, cue.isAttachToOwner);

    public override void OnGameplayEffectActivate() { }

    public override void OnGameplayEffectDeactivate() { }

    public override void OnTick() { }

    [MemberNotNull(nameof(_audioSource))]
    private void MakeSource() => _audioSource = CueAudio.Ready(_audioSource, Owner!, cue.isAttachToOwner, "SoundRoot");
}
