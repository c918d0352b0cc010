namespace Tovin.NuvoAudio;

/// <summary>A play in its role as background music.</summary>
public interface IMusicPlayer : IEffectDecoratable, IVolumeSettable, IAudioStoppable
{
    SoundID ID { get; }

    internal IAudioPlayer SetTransition(Transition transition, StopMode stopMode, float overrideFade);
}

/// <summary>How a new background music replaces the current one.</summary>
public enum Transition
{
    /// <summary>The old music fades out, then the new one fades in.</summary>
    Default,

    /// <summary>The old music is cut and the new one starts at full volume.</summary>
    Immediate,

    /// <summary>The old music is cut and the new one fades in.</summary>
    OnlyFadeIn,

    /// <summary>The old music fades out, then the new one starts at full volume.</summary>
    OnlyFadeOut,

    /// <summary>The old music fades out while the new one fades in.</summary>
    CrossFade,
}

/// <summary>What happens to the music that is replaced.</summary>
public enum StopMode
{
    Stop,
    Pause,

    /// <summary>It runs on at volume 0. Un-pausing does not restore the volume; set it again.</summary>
    Mute,
}
