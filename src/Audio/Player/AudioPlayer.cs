namespace Tovin.NuvoAudio.Runtime;

/// <summary>The pooled component that plays one sound at a time. Game code controls it through the handle that <see cref="NuvoAudio"/> returns.</summary>
public partial class AudioPlayer : StageBehaviour, IAudioPlayer, IPlayable, IRecyclable<AudioPlayer>, IAudioBus
{
    public const float DefaultTrackVolume = AudioConstant.FullVolume;
    public const float DefaultClipVolume = 0;

    /// <summary>Taken from the same scene object when the template leaves it unset.</summary>
    [Stored] internal AudioEmitter AudioSource = null!;

    // A field, because reading a fade from it changes it.
    internal PlaybackPreference Pref;

    private readonly Playback playback;
    private readonly PlayerPitch pitch;
    private readonly PlayerFilters filters;
    private List<AudioPlayerDecorator>? decorators;
    private InstanceWrapper<AudioPlayer>? instanceWrapper;
    private AudioSourceProxy? proxy;
    private Action<IAudioPlayer>? onStart, onUpdate;
    private Action<SoundID>? onEnd;

    public AudioPlayer()
    {
        Track = new PlayerTrack(this);
        playback = new Playback(this);
        pitch = new PlayerPitch(this);
        filters = new PlayerFilters(this);
    }

    /// <summary>Starts the successor that continues a seamless loop or the next stage of a chained sound.</summary>
    public delegate void PlaybackHandover(
        SoundID id, InstanceWrapper<AudioPlayer> wrapper, PlaybackPreference pref, EffectType prevTrackEffect, float trackVolume, float pitch);

    /// <summary>Empty while the player is idle.</summary>
    public SoundID ID { get; private set; } = SoundID.Invalid;

    public new bool IsActive => !ID.IsEmpty;

    public bool IsPlaying => AudioSource != null && AudioSource.IsPlaying;

    public NuvoAudioType AudioType { get; private set; }

    public INuvoAudioClip? CurrentPlayingClip => playback.Clip;

    public Vector3 PlayingPosition => Pref.Position;

    /// <summary>The unscaled time of the frame in which the play first started, in milliseconds; 0 before that.</summary>
    public int PlaybackStartingTime { get; private set; }

    public bool IsStopping => playback.IsStopping;

    public bool IsFadingOut => playback.IsFadingOut;

    /// <inheritdoc cref="Playback.IsRinging"/>
    internal bool IsRinging => playback.IsRinging;

    public bool IsBGM => HasDecoratorOf<MusicPlayer>();

    public bool IsDominator => HasDecoratorOf<DominatorPlayer>();

    public AudioTrackType TrackType => Track.Type;

    /// <summary>The borrowed mixer track; null before the start and when all tracks were in use.</summary>
    public MixerGroup? AudioTrack => Track.Group;

    public string? VolumeParaName => Track.VolumeParaName;

    public EffectType CurrentActiveTrackEffects => Track.Effects;

    public bool IsUsingTrackEffect => CurrentActiveTrackEffects != EffectType.None;

    public float StaticPitch => pitch.StaticPitch;

    internal static IAudioMixerPool MixerPool => SoundManager.Instance;

    internal PlayerTrack Track { get; }

    internal PlaybackHandover? OnPlaybackHandover { get; set; }

    /// <summary>The end subscribers are being invoked; the player is about to return to the pool.</summary>
    internal bool IsEnding { get; private set; }

    /// <summary>Changes when a play ends. A caller that invokes game code compares it to learn whether the player still serves the same play.</summary>
    internal int PlayNumber { get; private set; }

    public void SetPlaybackData(SoundID id, PlaybackPreference pref)
    {
        ID = id;
        Pref = pref;
        AudioType = Utility.GetAudioType(pref.Entity);
    }

    public void SetInstanceWrapper(InstanceWrapper<AudioPlayer>? handle) => instanceWrapper = handle;

    /// <summary>Null once the play has moved on to a successor and this player only fades out.</summary>
    public IAudioPlayer? GetInstanceWrapper() => instanceWrapper as IAudioPlayer;

    /// <summary>Starts the play, or resumes it after a pause or mute. In any other state it does nothing.</summary>
    public void Play()
    {
        if (!IsActive || IsEnding || Pref.Entity == null)
            return;
        if (PlaybackStartingTime == 0)
            PlaybackStartingTime = TimeExtension.UnscaledCurrentFrameBeganTime;
        playback.Start();
    }

    /// <summary>Ends the play at once and returns the player to the pool.</summary>
    public void Recycle() => EndPlaying();

    public void UpdateVolume() => Track.UpdateVolume();

    public void SetAudioTypeVolume(float vol, float fadeTime) => Track.AudioTypeVolume.FadeTo(vol, fadeTime);

    /// <summary>Routes the sound through the mixer's effect group while any effect is set. Does nothing without a track.</summary>
    public void SetTrackEffect(EffectType effect, SetEffectMode mode) => Track.SetEffect(effect, mode);

    public bool HasDecoratorOf<T>() where T : AudioPlayerDecorator => TryGetDecorator<T>(out _);

    public bool TryGetDecorator<T>([NotNullWhen(true)] out T? decorator) where T : AudioPlayerDecorator => Utility.TryGetDecorator(decorators, out decorator);

    internal void Stop(float overrideFade, StopMode stopMode, Action? onFinished) => playback.Stop(overrideFade, stopMode, onFinished);

    internal void SetUpSource(SoundClip clip, IAudioEntity entity, IAudioPlaybackPref typePref)
    {
        AudioSource.Clip = clip;
        AudioSource.Priority = entity.Priority;
        pitch.SetInitial(entity, typePref);
        FollowTarget();
        PlayerSpatial.Apply(AudioSource, Pref, entity.SpatialSetting);
        if (entity.SpatialSetting is { HasLowPassFilter: true, LowpassLevelCustomCurve: not null } setting && filters.IsEmpty)
            filters.Add<LowPassFilter, IAudioLowPassFilterProxy>()?.customCutoffCurve = setting.LowpassLevelCustomCurve;
    }

    internal void RaiseStart() => Raise(Callbacks.Take(ref onStart));

    internal void RaiseUpdate() => Raise(onUpdate);

    /// <summary>Hands the play to a successor, if its loop type or stage calls for one. This player then finishes unnoticed by the caller.</summary>
    internal void TriggerPlaybackHandover(bool isEnd)
    {
        bool isDue = isEnd ? Pref.CanHandoverToEnd() && Pref.HasEndingClip : Pref.CanHandoverToLoop();
        // After ForceUnloadAllAssets the clips are gone, and the template for another player too.
        if (!isDue || AudioSource.Clip == null || OnPlaybackHandover is not { } handover || instanceWrapper is not { } handle)
            return;
        // A target destroyed in this frame becomes a fixed position now: only this player knows where it was.
        FollowTarget();
        PlaybackPreference next = Pref;
        if (next.IsChainedMode())
            next.ChainedModeStage = isEnd ? PlaybackStage.End : PlaybackStage.Loop;

        // Cleared first: the successor starts inside the call and may invoke game code that reaches this player.
        OnPlaybackHandover = null;
        instanceWrapper = null;
        handover(ID, handle, next, CurrentActiveTrackEffects, Track.TrackVolume.Target, StaticPitch);
    }

    /// <summary>Moves the update and end subscribers and the decorators to a successor, and gives it copies of the added filters and running fades.</summary>
    internal void TransferTo(AudioPlayer successor)
    {
        foreach (Action<IAudioPlayer> subscriber in Delegate.EnumerateInvocationList(onUpdate))
            successor.OnUpdate(subscriber);
        foreach (Action<SoundID> subscriber in Delegate.EnumerateInvocationList(onEnd))
            successor.OnEnd(subscriber);
        onUpdate = null;
        onEnd = null;

        for (int i = 0; i < decorators?.Count; i++)
            decorators[i].UpdateInstance(successor);
        successor.decorators = decorators;
        decorators = null;
        filters.CopyTo(successor.filters);
        successor.Track.Continue(Track);
        successor.pitch.Continue(pitch);
    }

    /// <summary>Ends the play, invokes its subscribers and returns the player to the pool. Does nothing on an idle or ending player.</summary>
    internal void EndPlaying()
    {
        if (!IsActive || IsEnding)
            return;
        IsEnding = true;
        PlayNumber++;
        playback.Halt();
        AudioSource.OrNull()?.Stop();
        // For the next play, which a subscriber may start.
        Track.Release();
        // Game code runs before the reset, so nothing it does to this player can reach the next play.
        RaiseEnd();
        // It may also have replaced the sound manager, which destroys the players.
        if (IsAlive(this))
            ReturnToPool();
        playback.RaiseStopped();
    }

    /// <summary>Tells the subscribers that the play is over, and cuts off its handle and decorators.</summary>
    internal void RaiseEnd()
    {
        IsEnding = true;
        Callbacks.Run(ref onEnd, ID);
        onEnd = null;
        instanceWrapper?.Recycle();
        instanceWrapper = null;
        for (int i = 0; i < decorators?.Count; i++)
            decorators[i].Recycle();
        decorators = null;
        IsEnding = false;
    }

    protected override void OnCreated()
    {
        if (AudioSource == null)
            AudioSource = SceneObject.Get<AudioEmitter>()!;
    }

    protected override void OnFrame()
    {
        Track.StepFades();
        pitch.Step();
        playback.Step();
    }

    // Late, so that the sound is where its target has moved in this frame.
    protected override void OnLateFrame() => FollowTarget();

    private void FollowTarget()
    {
        if (Pref.HasFollowTarget(out Transform? target))
            Transform.Position = target.Position;
        else if (Pref.HasLostTarget)
            Pref.StayAt(Transform.Position);
    }

    /// <summary>Passes the handle, because game code may keep what it gets beyond this play.</summary>
    private void Raise(Action<IAudioPlayer>? subscribers)
    {
        int play = PlayNumber;
        InstanceWrapper<AudioPlayer>? handle = instanceWrapper;
        foreach (Action<IAudioPlayer> subscriber in Delegate.EnumerateInvocationList(subscribers))
        {
            Callbacks.Run(subscriber, GetInstanceWrapper() ?? this);
            // After a hand-over the successor invokes the rest.
            if (play != PlayNumber || handle != instanceWrapper)
                return;
        }
    }

    private void ReturnToPool()
    {
        Track.Release();
        pitch.Reset();
        filters.Clear();
        ResetSource();
        Pref = default;
        PlaybackStartingTime = 0;
        OnPlaybackHandover = null;
        onStart = null;
        onUpdate = null;

        // The manager needs the id to drop the player from its comb-filtering record.
        MixerPool.ReturnPlayer(this);
        ID = SoundID.Invalid;
        IsEnding = false;
    }

    private void ResetSource()
    {
        if (AudioSource == null)
        {
            Log.Error(Utility.LogTitle + " AudioSource is missing!");
            return;
        }

        // First: the proxy restores the engine's defaults, and the player's differ from those.
        proxy?.Detach();
        proxy = null;
        AudioSource.Clip = null;
        AudioSource.Range = default;
        AudioSource.Output = null;
        AudioSource.Volume = AudioConstant.FullVolume;
        AudioSource.Pitch = AudioConstant.DefaultPitch;
        PlayerSpatial.Reset(AudioSource);
    }
}
