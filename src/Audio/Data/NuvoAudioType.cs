namespace Tovin.NuvoAudio;

/// <summary>The categories by which sounds are stopped, paused and mixed. A mask of -1 counts as <see cref="All"/>.</summary>
[Flags]
public enum NuvoAudioType
{
    None = 0,
    Music = 1,
    UI = 2,
    Ambience = 4,
    SFX = 8,
    VoiceOver = 16,
    All = Music | UI | Ambience | SFX | VoiceOver,
}
