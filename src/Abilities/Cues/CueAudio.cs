using Engine.Audio;

namespace GAS.Runtime;

/// <summary>Where the sound of a cue comes from.</summary>
internal static class CueAudio
{
    /// <summary>The owner's own emitter, or one on an object of its own. Until it is heard that one stays with the owner, to go when he goes.</summary>
    public static AudioEmitter Make(AbilitySystemComponent owner, bool isAttached, string rootName) => isAttached
        ? owner.SceneObject.Get<AudioEmitter>() ?? owner.SceneObject.Add<AudioEmitter>()
        : new SceneObject(rootName, owner.Transform).Add<AudioEmitter>();

    /// <summary>The emitter where the next sound begins. Timelines use their cues again: by then the former one may be gone.</summary>
    public static AudioEmitter Begin(AudioEmitter? former, AbilitySystemComponent owner, bool isAttached, string rootName)
    {
        AudioEmitter emitter = former != null ? former : Make(owner, isAttached, rootName);
        if (!isAttached)
        {
            emitter.Transform.SetParent(null, keepWorld: false);
            emitter.Transform.Position = owner.Transform.Position;
        }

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
