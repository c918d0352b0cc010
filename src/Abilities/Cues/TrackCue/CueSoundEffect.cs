using Engine.Audio;

namespace GAS.Runtime.TrackCue;

/// <summary>Plays what the owner's emitter holds. The game derives from it to play the sound that the timeline names.</summary>
public class CueSoundEffect(AbilitySpec abilitySpec, params object[] customArguments)
{
    protected readonly GameplayCueParameters _parameters = new() { sourceAbilitySpec = abilitySpec, customArguments = customArguments };
    protected SoundEffectClipEvent cue = null!;
    protected AudioEmitter? _audioSource;

    /// <summary>The object that carries the sound when the owner doesn't.</summary>
    protected SceneObject? soundRoot;

    public AbilitySystemComponent Owner { get; } = abilitySpec.Owner;

    private string RootName => "SoundRoot" + cue.AudioWavroName;

    public virtual void SetCue(SoundEffectClipEvent clipEvent)
    {
        cue = clipEvent;
        Take(CueAudio.Make(Owner, cue.isAttachToOwner, RootName));
    }

    public virtual void OnAdd()
    {
        Take(CueAudio.Begin(_audioSource, Owner, cue.isAttachToOwner, RootName));
        _audioSource.Play();
    }

    public virtual void OnRemove() => CueAudio.End(_audioSource, cue.isAttachToOwner);

    public void OnTick() { }

    [MemberNotNull(nameof(_audioSource))]
    private void Take(AudioEmitter emitter)
    {
        _audioSource = emitter;
        soundRoot = cue.isAttachToOwner ? null : emitter.SceneObject;
    }
}
