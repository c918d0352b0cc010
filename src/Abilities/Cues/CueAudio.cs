using Engine.Audio;

namespace GAS.Runtime;

/// <summary>Manages the audio emitters of sound cues.</summary>
internal static class CueAudio
{
    /// <summary>
    /// Returns the owner's emitter if attached, otherwise an emitter on a new object. The new object is a child of the owner until it plays, so
    /// it is destroyed with the owner if it never does.
    /// </summary>
    public static AudioEmitter GetOrCreateEmitter(AbilitySystemComponent owner, bool isAttached, string rootName)
    {
        if (isAttached && owner.SceneObject.Get<AudioEmitter>() is { } existing)
            return existing;
        AudioEmitter emitter = (isAttached ? owner.SceneObject : new SceneObject(rootName, owner.Transform)).Add<AudioEmitter>();
        // A sound may outlast its skill. It must not play again when its owner comes out of a pool.
        emitter.PlayOnActivation = false;
        return emitter;
    }

    /// <summary>Returns an emitter positioned for playback. Timelines reuse their cues, so the previous emitter may have been destroyed.</summary>
    public static AudioEmitter Begin(AudioEmitter? previous, AbilitySystemComponent owner, bool isAttached, string rootName)
    {
        AudioEmitter emitter = previous.OrNull() ?? GetOrCreateEmitter(owner, isAttached, rootName);
        if (!isAttached)
        {
            emitter.Transform.SetParent(null, keepWorld: false);
            emitter.Transform.Position = owner.Transform.Position;
        }

        return emitter;
    }

    /// <summary>Stops an attached emitter or destroys a detached one. Does nothing if the emitter is already destroyed.</summary>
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
