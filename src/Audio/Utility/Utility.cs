namespace Tovin.NuvoAudio;

public static partial class Utility
{
    public const string LogTitle = "<b><color=#F3E9D7>[NuvoAudio] </color></b>";

    /// <summary>The mask that an editor stores when every flag is ticked.</summary>
    public const int StageEverythingFlag = -1;

    private static readonly NuvoAudioType[] concreteAudioTypes = Array.FindAll(Enum.GetValues<NuvoAudioType>(), type => type.IsConcrete());

    /// <summary>The marker for a play without a position.</summary>
    public static Vector3 GloballyPlayedPosition => Vector3.NegativeInfinity;

    public static bool IsPlayedGlobally(Vector3 position) => position.IsNegativeInfinity();

    public static bool IsPositiveInfinity(this Vector3 v) => v == Vector3.PositiveInfinity;

    public static bool IsNegativeInfinity(this Vector3 v) => v == Vector3.NegativeInfinity;

    /// <summary>The frame time that fades run on, scaled or unscaled as the runtime setting says.</summary>
    public static float GetDeltaTime() => SoundManager.Instance.Setting.UpdateMode == MixerUpdateMode.UnscaledTime ? Time.UnscaledDelta : Time.Delta;

    public static int GetSample(int sampleRate, float seconds) => (int)(sampleRate * seconds);

    /// <summary>True when the two share at least one flag.</summary>
    public static bool Contains(this NuvoAudioType flags, NuvoAudioType targetFlag) => (flags & targetFlag) != 0;

    /// <summary>True when the two share at least one flag.</summary>
    public static bool Contains(this RandomFlag flags, RandomFlag targetFlag) => (flags & targetFlag) != 0;

    public static NuvoAudioType ConvertEverythingFlag(this NuvoAudioType audioType) => (int)audioType == StageEverythingFlag ? NuvoAudioType.All : audioType;

    /// <summary>Neither None nor All and, with <paramref name="checkFlags"/>, not a combination of types.</summary>
    public static bool IsConcrete(this NuvoAudioType audioType, bool checkFlags = false) =>
        audioType is not (NuvoAudioType.None or NuvoAudioType.All) && (!checkFlags || FlagsExtension.GetFlagsOnCount((int)audioType) <= 1);

    public static void ForeachConcreteAudioType(Action<NuvoAudioType>? callback)
    {
        foreach (NuvoAudioType audioType in concreteAudioTypes)
            callback?.Invoke(audioType);
    }

    public static void ForeachConcreteAudioType<T>(T processor) where T : struct, IAudioTypeIterable
    {
        foreach (NuvoAudioType audioType in concreteAudioTypes)
            processor.OnEachAudioType(audioType);
    }

    public static NuvoAudioType GetAudioType(IAudioEntity? entity) => (entity as AudioEntity)?.AudioType ?? NuvoAudioType.None;

    public static NuvoAudioType GetAudioType(SoundID id) =>
        SoundManager.Instance.TryGetEntity(id, out IAudioEntity? entity, logError: false) ? GetAudioType(entity) : NuvoAudioType.None;

    public static Ease GetFadeInEase(this IAudioEntity entity) => entity.IsLoop(LoopType.SeamlessLoop) ? SoundManager.SeamlessFadeIn : SoundManager.FadeInEase;

    public static Ease GetFadeOutEase(this IAudioEntity entity) =>
        entity.IsLoop(LoopType.SeamlessLoop) ? SoundManager.SeamlessFadeOut : SoundManager.FadeOutEase;

    public static bool IsLoop(this IAudioEntity entity, LoopType targetType) => entity.HasLoop(out LoopType loopType, out _) && loopType == targetType;

    /// <summary>Picks a clip by the play mode; a single clip is picked whatever the mode. Null when there is none to play.</summary>
    public static INuvoAudioClip? PickNewOne(NuvoAudioClip[]? clips, MulticlipsPlayMode playMode, SoundID id, out int index, int contextValue = 0)
    {
        index = 0;
        if (clips is null or [])
        {
            Log.Error(LogTitle + "There are no AudioClip in the entity");
            return null;
        }

        IClipSelectionStrategy strategy = ClipSelectionStrategyFactory.GetClipSelectionStrategy(clips.Length == 1 ? MulticlipsPlayMode.Single : playMode);
        return strategy.SelectClip(clips, new ClipSelectionContext(id, contextValue), out index);
    }

    /// <summary>Checks a sound before it enters the audio bank, and logs the first fault.</summary>
    public static bool Validate(string? name, NuvoAudioClip[]? clips, SoundID id)
    {
        if (id.IsEmpty)
            Log.Warning(LogTitle + "There is a missing or unassigned SoundID.");
        else if (clips is null or [])
            Log.Warning($"{LogTitle}{name.ToWhiteBold()} has no audio clips, please assign or delete the entity.");
        else if (Array.Exists(clips, static clip => clip?.IsValid() != true))
            Log.Error($"{LogTitle}Audio clip has not been assigned! please check {name.ToWhiteBold()} in Library Manager.");
        else
            return true;
        return false;
    }

    public static bool TryGetDecorator<T>(List<AudioPlayerDecorator>? list, [NotNullWhen(true)] out T? result) where T : AudioPlayerDecorator
    {
        result = null;
        for (int i = 0; result == null && i < list?.Count; i++)
            result = list[i] as T;
        return result != null;
    }

    public static T GetOrCreateDecorator<T>([NotNull] ref List<AudioPlayerDecorator>? list, Func<T> onCreateDecorator) where T : AudioPlayerDecorator
    {
        list ??= [];
        if (!TryGetDecorator(list, out T? decorator))
        {
            decorator = onCreateDecorator();
            list.Add(decorator);
        }

        return decorator;
    }
}
