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

public class CuePlaySoundSpec : GameplayCueDurationalSpec<CuePlaySound>
{
    private AudioEmitter? audioSource;

    public CuePlaySoundSpec(CuePlaySound cue, GameplayCueParameters parameters) : base(cue, parameters) => audioSource = MakeSource();

    public override void SetSpeed(float speed) { }

    public override void OnAdd()
    {
        // Timelines use a cue again after its end, and with that its source has gone.
        if (audioSource == null)
            audioSource = MakeSource();
        audioSource.Clip = cue.soundEffect;
        audioSource.Play();
    }

    public override void OnRemove() => CueAudio.End(audioSource, cue.isAttachToOwner);

    public override void OnGameplayEffectActivate() { }

    public override void OnGameplayEffectDeactivate() { }

    public override void OnTick() { }

    private AudioEmitter MakeSource() => cue.isAttachToOwner ? CueAudio.On(Owner!) : CueAudio.Beside(Owner!, "SoundRoot");
}
