using Engine.Assets;

namespace Tovin.NuvoAudio.Runtime;

/// <summary>
/// Runs the audio manager: owns the pools of players and tracks and starts the plays.
/// <see cref="SoundManagerLoader.Init"/> creates it from the "soundmanager" template; game code uses it through <see cref="NuvoAudio"/>.
/// </summary>
public partial class SoundManager : StageBehaviour, IAudioMixerPool
{
    private const string TrackName = "Track", DominatorTrackName = "Dominator";

    // Start callbacks may play sounds whose start callbacks play sounds.
    private const int MaxStartRounds = 8;

    [Stored] internal AudioPlayer? _audioPlayerTemplate = null;
    [Stored] internal Mixer? _nuvoAudioMixer = null;
    [Stored] internal RuntimeSetting? _setting = null;
    [Stored] internal TextAsset? _audioAssetRegistryText = null;

    private static SoundManager? instance;

    private readonly Dictionary<SoundID, AudioPlayer> combFilteringPreventer = [];

    // A player that ends before its start leaves a null here.
    private readonly List<IPlayable?> playbackQueue = [];
    private readonly AudioPlayer.PlaybackHandover playbackHandover;
    private AudioPlayerObjectPool? audioPlayerPool;
    private AudioTrackObjectPool? audioTrackPool, dominatorTrackPool;
    private SoundManagerLoader? loader;

    static SoundManager() => App.Ended += static () => instance = null;

    public SoundManager() => playbackHandover = PlaybackHandover;

    /// <exception cref="NuvoAudioException"><see cref="SoundManagerLoader.Init"/> has not completed.</exception>
    public static SoundManager Instance => Current ?? throw NotInitializedError();

    public static Ease FadeInEase => Instance.Setting.DefaultFadeInEase;

    public static Ease FadeOutEase => Instance.Setting.DefaultFadeOutEase;

    public static Ease SeamlessFadeIn => Instance.Setting.SeamlessFadeInEase;

    public static Ease SeamlessFadeOut => Instance.Setting.SeamlessFadeOutEase;

    public static PitchShiftingSetting PitchSetting => Instance.Setting.PitchSetting;

    public Mixer? AudioMixer => _nuvoAudioMixer;

    /// <summary>The template's settings, or the factory settings when it has none.</summary>
    public RuntimeSetting Setting => _setting ?? (field ??= DataObject.Create<RuntimeSetting>());

    /// <summary>Null while there is no running manager.</summary>
    internal static SoundManager? Current => instance.OrNull();

    /// <summary>The group whose volume is the master volume; null when the mixer has none.</summary>
    internal MixerGroup? MasterGroup { get; private set; }

    internal int LentTrackCount => (audioTrackPool?.LentCount ?? 0) + (dominatorTrackPool?.LentCount ?? 0);

    public static void SetInstance(SoundManager? instance) => SoundManager.instance = instance;

    public void SetLoader(SoundManagerLoader? loader) => this.loader = loader;

    /// <inheritdoc cref="NuvoAudio.Play(SoundID, float, IPlayableValidator)"/>
    public Task<IAudioPlayer> Play(SoundID id, float fadeIn, IPlayableValidator? customValidator = null) =>
        Play(id, Utility.GloballyPlayedPosition, followTarget: null, fadeIn, customValidator);

    /// <inheritdoc cref="NuvoAudio.Play(SoundID, Vector3, IPlayableValidator)"/>
    public Task<IAudioPlayer> Play(SoundID id, Vector3 position, float fadeIn, IPlayableValidator? customValidator = null)
    {
        if (!Utility.IsPlayedGlobally(position) && !Finite.Check((double)position.X + position.Y + position.Z, nameof(position)))
            position = Utility.GloballyPlayedPosition;
        return Play(id, position, followTarget: null, fadeIn, customValidator);
    }

    /// <inheritdoc cref="NuvoAudio.Play(SoundID, Transform, IPlayableValidator)"/>
    public Task<IAudioPlayer> Play(SoundID id, Transform? followTarget, float fadeIn, IPlayableValidator? customValidator = null) =>
        Play(id, Utility.GloballyPlayedPosition, followTarget, fadeIn, customValidator);

    /// <summary>The first half of a play: asks the validator, or else the sound's group, and takes a player for <see cref="PlayerToPlay"/>.</summary>
    public bool IsPlayable(
        SoundID id,
        IPlayableValidator? customValidator,
        Vector3 position,
        [NotNullWhen(true)] out IAudioEntity? entity,
        [NotNullWhen(true)] out AudioPlayer? player)
    {
        player = null;
        if (!TryGetEntity(id, out entity) || audioPlayerPool == null)
            return false;
        IPlayableValidator? validator = customValidator ?? entity.PlaybackGroup;
        // A validator is game code, which may replace this manager.
        if (validator?.IsPlayable(id, position) == false || !IsAlive(this))
            return false;
        player = audioPlayerPool.Extract();
        try
        {
            validator?.OnGetPlayer(player);
        }
        catch
        {
            // Only a player with an id can end and return to the pool.
            player.SetPlaybackData(id, default);
            player.EndPlaying();
            throw;
        }

        return IsAlive(this);
    }

    /// <summary>The second half of a play: queues the player to start late in the frame, and returns its handle.</summary>
    public IAudioPlayer PlayerToPlay(SoundID id, AudioPlayer player, PlaybackPreference pref)
    {
        var wrapper = new AudioPlayerInstanceWrapper(player);
        IAudioPlayer handle = wrapper;
        player.SetInstanceWrapper(wrapper);
        player.SetPlaybackData(id, pref);
        playbackQueue.Add(player);
        if (Setting.AlwaysPlayMusicAsBGM && player.AudioType == NuvoAudioType.Music)
            handle.AsBGM().SetTransition(Setting.DefaultBGMTransition, StopMode.Stop, Setting.DefaultBGMTransitionTime);
        combFilteringPreventer[id] = player;
        if (pref.IsLoop(LoopType.SeamlessLoop) || pref.IsChainedMode())
            player.OnPlaybackHandover = playbackHandover;
        return handle;
    }

    /// <summary>The players in use. The list is live: it changes when a play starts or ends.</summary>
    public IReadOnlyList<AudioPlayer> GetCurrentAudioPlayers() => audioPlayerPool?.GetCurrentAudioPlayers() ?? [];

    /// <summary>The player last handed out for a sound, until it returns to the pool.</summary>
    public bool TryGetPreviousPlayerFromCombFilteringPreventer(SoundID id, [NotNullWhen(true)] out AudioPlayer? previousPlayer) =>
        combFilteringPreventer.TryGetValue(id, out previousPlayer);

    MixerGroup? IAudioMixerPool.GetTrack(AudioTrackType trackType)
    {
        AudioTrackObjectPool? pool = TrackPool(trackType);
        // In a cave, each shot keeps its track for seconds.
        if (pool is { IsUsedUp: true })
            EndOldestEcho(trackType);
        return pool?.Extract();
    }

    void IAudioMixerPool.ReturnTrack(AudioTrackType trackType, MixerGroup track) => TrackPool(trackType)?.Recycle(track);

    void IAudioMixerPool.ReturnPlayer(AudioPlayer player)
    {
        RemoveFromPreventer(player);
        // Left in the queue, it would be started a second time if another play took it in this frame.
        int queued = playbackQueue.IndexOf(player);
        if (queued >= 0)
            playbackQueue[queued] = null;
        audioPlayerPool?.Recycle(player);
    }

    internal static NuvoAudioException NotInitializedError() =>
        new("Nuvo Audio is not initialized! Please call <b>NuvoAudio.Init()</b> first when using manual initialization.");

    /// <summary>Ends all plays and effects and destroys the manager, so that a new one finds the mixer and the groups at rest.</summary>
    internal void ShutDown()
    {
        // Without a loader, plays requested by end callbacks are refused.
        loader = null;
        // They may also stop chained sounds, whose endings take further players.
        while (GetCurrentAudioPlayers().FirstOrDefault(static player => player is { IsActive: true, IsEnding: false }) is { } player)
            player.EndPlaying();
        if (AudioMixer != null)
        {
            automationHelper?.SetEffectTrackParameter(default, onReset: null);
            dominatorAutomationHelper?.SetEffectTrackParameter(default, onReset: null);
        }

        if (IsAlive(this))
            DestroyNow(SceneObject);
    }

    protected override void OnCreated()
    {
        if (FindMissingReference() is { } missing)
        {
            Log.Error($"{Utility.LogTitle}Please assign {missing} in SoundManager.template");
            return;
        }

        audioPlayerPool = new AudioPlayerObjectPool(_audioPlayerTemplate!, Transform, Setting.DefaultAudioPlayerPoolSize);
        audioTrackPool = new AudioTrackObjectPool(_nuvoAudioMixer!.FindGroups(TrackName));
        dominatorTrackPool = new AudioTrackObjectPool(_nuvoAudioMixer.FindGroups(DominatorTrackName), isDominator: true);
        MasterGroup = Array.Find(_nuvoAudioMixer.FindGroups(MasterParameter), static group => group.Path == MasterParameter);
        automationHelper = new EffectAutomationHelper(this, _nuvoAudioMixer);
        dominatorAutomationHelper = new EffectAutomationHelper(this, _nuvoAudioMixer);
    }

    protected override void OnLateFrame()
    {
        int started = 0;
        for (int round = 0; round < MaxStartRounds; round++)
        {
            for (int end = playbackQueue.Count; started < end; started++)
            {
                IPlayable? playable = playbackQueue[started];
                playbackQueue[started] = null;
                playable?.Play();
            }
        }

        playbackQueue.RemoveRange(0, started);
    }

    protected override void OnDestroyed()
    {
        MusicPlayer.CleanUp();
        SequenceClipStrategy.ResetAll();
    }

    private string? FindMissingReference() =>
        _nuvoAudioMixer == null ? "NuvoAudioMixer"
        : _audioPlayerTemplate == null ? "AudioPlayer"
        : _setting == null ? "RuntimeSetting"
        : _audioAssetRegistryText == null ? "AudioAssetRegistry TextAsset"
        : null;

    private async Task<IAudioPlayer> Play(SoundID id, Vector3 position, Transform? followTarget, float fadeIn, IPlayableValidator? customValidator)
    {
        if (loader == null || !await loader.EnsureAudioAssetLoadedAsync(id))
            return Empty.AudioPlayer;
        // The target may have been destroyed while the bank was loading.
        followTarget = followTarget.OrNull();
        if (!IsPlayable(id, customValidator, followTarget?.Position ?? position, out IAudioEntity? entity, out AudioPlayer? player))
            return Empty.AudioPlayer;
        PlaybackPreference pref = followTarget is null ? new(entity, position) : new(entity, followTarget);
        if (followTarget is not null)
            player.Transform.Position = followTarget.Position;
        return PlayerToPlay(id, player, pref.SetNextFadeIn(Finite.Or(fadeIn, FadeData.UseClipSetting)));
    }

    private void PlaybackHandover(
        SoundID id, InstanceWrapper<AudioPlayer> wrapper, PlaybackPreference pref, EffectType prevTrackEffect, float trackVolume, float pitch)
    {
        AudioPlayer successor = audioPlayerPool!.Extract();
        ((IAudioPlayer)successor).SetVolume(trackVolume, 0).SetPitch(pitch, 0);
        // After these, because it also brings the fades that are still running.
        wrapper.UpdateInstance(successor);
        successor.SetInstanceWrapper(wrapper);
        successor.SetPlaybackData(id, pref);
        // Before the start, whose update callbacks may already stop the play. The start also applies the type's track effects.
        successor.OnPlaybackHandover = playbackHandover;
        int play = successor.PlayNumber;
        successor.Play();
        if (play == successor.PlayNumber)
            successor.SetTrackEffect(prevTrackEffect, SetEffectMode.Override);
    }

    private void EndOldestEcho(AudioTrackType trackType) =>
        GetCurrentAudioPlayers().FirstOrDefault(player => player.IsRinging && player.TrackType == trackType)?.EndPlaying();

    private AudioTrackObjectPool? TrackPool(AudioTrackType trackType) => trackType switch
    {
        AudioTrackType.Generic => audioTrackPool,
        AudioTrackType.Dominator => dominatorTrackPool,
        _ => null,
    };

    private void RemoveFromPreventer(AudioPlayer player)
    {
        if (!player.IsActive)
            throw new InvalidOperationException("Invalid target player");
        if (combFilteringPreventer.TryGetValue(player.ID, out AudioPlayer? latest) && latest == player)
            combFilteringPreventer.Remove(player.ID);
    }
}
