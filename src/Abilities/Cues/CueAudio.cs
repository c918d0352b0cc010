using Engine.Audio;

namespace GAS.Runtime;

/// <summary>Where the sound of a cue comes from.</summary>
internal static class CueAudio
{
    /// <summary>The owner's emitter, added when it has none.</summary>
    public static AudioEmitter On(AbilitySystemComponent owner) => owner.SceneObject.Get<AudioEmitter>() ?? owner.SceneObject.Add<AudioEmitter>();

    /// <summary>An emitter on an object of its own, where the owner stands now.</summary>
    public static AudioEmitter Beside(AbilitySystemComponent owner, string name)
    {
        var root = new SceneObject(name);
        root.Transform.Position = owner.Transform.Position;
        return root.Add<AudioEmitter>();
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
