namespace Tovin.NuvoAudio.Data;

/// <summary>The settings that the sound manager's template refers to.</summary>
public class RuntimeSetting : DataObject
{
    public float CombFilteringPreventionInSeconds = FactorySettings.CombFilteringPreventionInSeconds;
    public bool LogAccessRecycledPlayerWarning = true;
    public Ease DefaultFadeInEase = FactorySettings.DefaultFadeInEase;
    public Ease DefaultFadeOutEase = FactorySettings.DefaultFadeOutEase;
    public Ease SeamlessFadeInEase = FactorySettings.SeamlessFadeInEase;
    public Ease SeamlessFadeOutEase = FactorySettings.SeamlessFadeOutEase;
    public FilterSlope AudioFilterSlope = FactorySettings.AudioFilterSlope;
    public MixerUpdateMode UpdateMode = FactorySettings.UpdateMode;

    /// <summary>How many idle players are kept; players beyond that are destroyed when their play ends.</summary>
    public int DefaultAudioPlayerPoolSize = FactorySettings.DefaultAudioPlayerPoolSize;

    public PitchShiftingSetting PitchSetting = FactorySettings.PitchShifting;
    public bool AlwaysPlayMusicAsBGM = true;
    public Transition DefaultBGMTransition = FactorySettings.DefaultBGMTransition;
    public float DefaultBGMTransitionTime = FactorySettings.DefaultBGMTransitionTime;
    public LoopType DefaultChainedPlayModeLoop = FactorySettings.DefaultChainedPlayModeLoop;
    public float DefaultChainedPlayModeTransitionTime = FactorySettings.DefaultChainedPlayModeSeamlessTransitionTime;
    public PlaybackGroup? GlobalPlaybackGroup;

    public static class FactorySettings
    {
        public const float CombFilteringPreventionInSeconds = 0.04f;
        public const Ease DefaultFadeInEase = Ease.InCubic;
        public const Ease DefaultFadeOutEase = Ease.OutSine;
        public const Ease SeamlessFadeInEase = Ease.OutCubic;
        public const Ease SeamlessFadeOutEase = Ease.OutSine;
        public const FilterSlope AudioFilterSlope = FilterSlope.FourPole;
        public const MixerUpdateMode UpdateMode = MixerUpdateMode.Normal;
        public const int DefaultAudioPlayerPoolSize = 5;
        public const PitchShiftingSetting PitchShifting = PitchShiftingSetting.AudioSource;
        public const Transition DefaultBGMTransition = Transition.CrossFade;
        public const float DefaultBGMTransitionTime = 2;
        public const LoopType DefaultChainedPlayModeLoop = LoopType.SeamlessLoop;
        public const float DefaultChainedPlayModeSeamlessTransitionTime = 0.1f;
    }
}

/// <summary>The clock of effects and of fades to a stop, a volume or a pitch. Delays, fade-ins and the ends of clips follow the audio clock.</summary>
public enum MixerUpdateMode
{
    /// <summary>Scaled time: at time scale 0 a stop with a fade never finishes.</summary>
    Normal,
    UnscaledTime,
}

public enum PitchShiftingSetting
{
    /// <summary>Pitch changes are stored but not applied to a running sound.</summary>
    AudioMixer,
    AudioSource,
}
