using Engine.Audio;

namespace GAS.Runtime;

public class CuePlaySoundSpec : GameplayCueDurationalSpec<CuePlaySound>
{
    protected AudioEmitter? _audioSource;

    public CuePlaySoundSpec(CuePlaySound cue, GameplayCueParameters parameters) : base(cue, parameters) => _audioSource = MakeSource();

    public override void SetSpeed(float speed) { }

    public override void OnAdd()
    {
        // Timelines use a cue again after its end, and with that its source has gone.
        if (_audioSource == null)
            _audioSource = MakeSource();
        _audioSource.Clip = cue.soundEffect;
        _audioSource.Play();
    }

    public override void OnRemove() => CueAudio.End(_audioSource, cue.isAttachToOwner);

    public override void OnGameplayEffectActivate() { }

    public override void OnGameplayEffectDeactivate() { }

    public override void OnTick() { }

    private AudioEmitter MakeSource() => cue.isAttachToOwner ? CueAudio.On(Owner!) : CueAudio.Beside(Owner!, "SoundRoot");
}
