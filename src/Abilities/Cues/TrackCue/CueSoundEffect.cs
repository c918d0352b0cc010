using Engine.Audio;

namespace GAS.Runtime.TrackCue;

/// <summary>Plays the clip that is already set on the emitter. The game subclasses this to play the sound that the timeline names.</summary>
public class CueSoundEffect(AbilitySpec abilitySpec, params object[] customArguments)
{
    protected readonly GameplayCueParameters _parameters = new() { sourceAbilitySpec = abilitySpec, customArguments = customArguments };
    protected SoundEffectClipEvent cue = null!;
    protected AudioEmitter? _audioSource;

    /// <summary>The emitter's temporary object; null if the sound is attached to the owner.</summary>
    protected SceneObject? soundRoot;

    public AbilitySystemComponent Owner { get; } = abilitySpec.Owner;

    private string RootName => "SoundRoot" + cue.AudioWavroName;

    public virtual void SetCue(SoundEffectClipEvent clipEvent)
    {
        cue = clipEvent;
        SetEmitter(CueAudio.GetOrCreateEmitter(Owner, cue.isAttachToOwner, RootName));
    }

    public virtual void OnAdd()
    {
        SetEmitter(CueAudio.Begin(_audioSource, Owner, cue.isAttachToOwner, RootName));
        _audioSource.Play();
    }

    public virtual void OnRemove() => CueAudio.End(_audioSource, cue.isAttachToOwner);

    public void OnTick() { }

    [MemberNotNull(nameof(_audioSource))]
    private void SetEmitter(AudioEmitter emitter)
    {
        _audioSource = emitter;
        soundRoot = cue.isAttachToOwner ? null : emitter.SceneObject;
    }
}
