using Engine.Audio;

namespace GAS.Runtime;

/// <summary>Where the sound of a cue comes from.</summary>
internal static class CueAudio
{
    /// <summary>
    /// The emitter for the next sound: the owner's own one, or one on an object where the owner stands now. Timelines make their cues
    /// long before and use them again: by then the former one may be gone, or stand where the owner was.
    /// </summary>
    public static AudioEmitter Ready(AudioEmitter? former, AbilitySystemComponent owner, bool isAttached, string rootName)
    {
        if (isAttached)
            return former != null ? former : owner.SceneObject.Get<AudioEmitter>() ?? owner.SceneObject.Add<AudioEmitter>();
        AudioEmitter emitter = former != null ? former : new SceneObject(rootName).Add<AudioEmitter>();
        emitter.Transform.Position = owner.Transform.Position;
        return emitter;
    }

    /// <summary>Silence; an object of its own goes as well. One that is gone already needs nothing.</summary>
    public static void End(AudioEmitter? emitter, bool isAttached)
    {
        if (emitter == null)
            return;
        if (isAttached)
        {
            emitter.Stop();
            emitter.Clip = null;
        }
        else
        {
            EngineObject.Destroy(emitter.SceneObject);
        }
    }
}
