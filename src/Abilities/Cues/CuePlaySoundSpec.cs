using Engine.Audio;

namespace GAS.Runtime;

public class CuePlaySoundSpec : GameplayCueDurationalSpec<CuePlaySound>
{
    private const string RootName = "SoundRoot";

    protected AudioEmitter? _audioSource;

    public CuePlaySoundSpec(CuePlaySound cue, GameplayCueParameters parameters) : base(cue, parameters) =>
        _audioSource = CueAudio.GetOrCreateEmitter(Owner!, cue.isAttachToOwner, RootName);

    public override void SetSpeed(float speed) { }

    public override void OnAdd()
    {
        _audioSource = CueAudio.Begin(_audioSource, Owner!, cue.isAttachToOwner, RootName);
        _audioSource.Clip = cue.soundEffect;
        _audioSource.Play();
    }

    public override void OnRemove() => CueAudio.End(_audioSource, cue.isAttachToOwner);

    public override void OnGameplayEffectActivate() { }

    public override void OnGameplayEffectDeactivate() { }

    public override void OnTick() { }

    internal override void Discard() => CueAudio.Discard(_audioSource, cue.isAttachToOwner);
}
