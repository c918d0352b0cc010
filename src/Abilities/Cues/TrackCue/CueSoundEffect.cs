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

    public virtual void SetCue(SoundEffectClipEvent clipEvent)
    {
        cue = clipEvent;
        MakeSource();
    }

    public virtual void OnAdd()
    {
        if (_audioSource == null)
            MakeSource();
        _audioSource!.Play();
    }

    public virtual void OnRemove() => CueAudio.End(_audioSource, cue.isAttachToOwner);

    public void OnTick() { }

    private void MakeSource()
    {
        if (cue.isAttachToOwner)
        {
            _audioSource = CueAudio.On(Owner);
        }
        else
        {
            _audioSource = CueAudio.Beside(Owner, "SoundRoot" + cue.AudioWavroName);
            soundRoot = _audioSource.SceneObject;
        }
    }
}
