namespace Tovin.NuvoAudio.Runtime;

/// <summary>
/// The course of one play, from its start to its end or stop, advanced once a frame. A state machine instead of coroutines, so that a play allocates nothing.
/// Subscribers, hand-overs and music transitions run game code, which may stop the play or reuse the player: after each, <see cref="revision"/> is checked.
/// </summary>
internal sealed class Playback(AudioPlayer player)
{
    // In seconds.
    private const float MinFade = 0.005f, MinPass = 0.01f, MaxLookAhead = 0.05f;

    private static readonly Func<float, float> smoothCut = static t => t * t * (3 - 2 * t);

    private Phase phase;
    private StopMode stopMode;
    private ScheduledStart schedule;
    private Action? onStopped;
    private int revision, steppedFrame;
    private int startSample, endSample, sampleRate, repetitions;
    private double startsAt;
    private float passVolume, fadeTime, fadeElapsed;
    private Ease fadeEase;
    private bool hasBegun, isCrossFading, isEndedByStop;

    private enum Phase
    {
        Idle,
        AwaitingSchedule,
        AwaitingMusic,
        FadingIn,
        Playing,
        FadingOut,
        Stopping,

        /// <summary>Paused or muted.</summary>
        Held,

        /// <summary>The sound has no valid audio type and stays until it is stopped.</summary>
        Stalled,
    }

    public INuvoAudioClip? Clip { get; private set; }

    public bool IsStopping => phase == Phase.Stopping;

    public bool IsHeld => phase == Phase.Held;

    /// <summary>The fade-out at the end of the clip is running.</summary>
    public bool IsFadingOut { get; private set; }

    private AudioEmitter Source => player.AudioSource;

    private Fader ClipVolume => player.Track.ClipVolume;

    private ref PlaybackPreference Pref => ref player.Pref;

    private bool HasClip => Source != null && Clip != null && Clip.IsValid();

    private bool IsRepeating => Pref.IsLoop(LoopType.Loop) && Pref.CanLoopIfIsChainedMode();

    /// <summary>The silent source will play on without another command: between two passes of a loop, or because the music before it has just ended.</summary>
    private bool IsAboutToSound => phase switch
    {
        Phase.FadingIn or Phase.Playing or Phase.FadingOut => IsRepeating || Pref.CanHandoverToLoop(),
        Phase.AwaitingMusic => player.TryGetDecorator(out MusicPlayer? music) && !music.IsWaitingForTransition,
        _ => false,
    };

    public void Start()
    {
        if (phase is Phase.Idle or Phase.Held)
            Advance();
    }

    public void Step()
    {
        if (steppedFrame != Time.Frame && phase is not (Phase.Idle or Phase.Held or Phase.Stalled))
            Advance();
    }

    /// <summary>
    /// For the end of the frame in which a pass has begun: if that pass will be over before the next frame's changes take effect, its successor has to be
    /// scheduled now. Neither tiny clips nor a slow frame start more than a few successors at once.
    /// </summary>
    public void WatchShortPass()
    {
        bool isFadingIn = phase == Phase.FadingIn && isCrossFading;
        if (!isFadingIn && phase != Phase.Playing || !Pref.CanHandoverToLoop() || Source.Loop)
            return;
        double end = Math.Min(AudioOutput.NextFrameClock, AudioOutput.Clock + MaxLookAhead);
        double earliest = startsAt + Math.Max(isFadingIn ? fadeTime : 0, MinPass);
        if (earliest >= end)
            return;
        if (isFadingIn)
        {
            RangeFade fadeIn = Source.Range.FirstFadeIn;
            BeginPlaying();
            Source.Range = Source.Range with { FirstFadeIn = fadeIn };
        }

        double seam = Math.Max(earliest, Source.ClockBeforeEnd(fadeTime * sampleRate));
        if (seam < end)
            EndPass(seam);
    }

    public void MoveStart(double dspTime)
    {
        Pref.ScheduledStartTime = dspTime;
        if (schedule.IsSet)
            schedule.Move(Source, dspTime);
    }

    public void Stop(float overrideFade, StopMode mode, Action? onFinished)
    {
        // Only an immediate stop cuts into a running one, but every caller hears of the end.
        if (player.IsEnding || isEndedByStop || (IsStopping && !Numbers.Near(overrideFade, 0)))
        {
            onStopped += onFinished;
            return;
        }

        // Pausing a sound that is fading to a stop would bring it back with the next un-pause.
        if (IsStopping && stopMode == StopMode.Stop)
            mode = StopMode.Stop;
        if (player.IsActive && (player.IsPlaying || (mode == StopMode.Pause && IsAboutToSound)))
        {
            onStopped += onFinished;
            BeginStop(overrideFade, mode);
        }
        else if (mode != StopMode.Pause)
        {
            int play = player.PlayNumber;
            onStopped += onFinished;
            isEndedByStop = true;
            RaiseStopped();
            isEndedByStop = false;
            if (play == player.PlayNumber)
                player.EndPlaying();
        }
    }

    /// <summary>Forgets the play, except for the stop callbacks that are still owed.</summary>
    public void Halt()
    {
        revision++;
        phase = Phase.Idle;
        stopMode = StopMode.Stop;
        schedule = default;
        Clip = null;
        IsFadingOut = false;
        hasBegun = false;
        isEndedByStop = false;
    }

    public void RaiseStopped()
    {
        Action? callbacks = onStopped;
        onStopped = null;
        Callbacks.Run(callbacks);
    }

    private void Advance()
    {
        int play = player.PlayNumber;
        steppedFrame = Time.Frame;
        try
        {
            AdvancePhase();
        }
        catch (Exception e)
        {
            Log.Exception(e, player);
            if (play == player.PlayNumber)
                player.EndPlaying();
        }
    }

    private void AdvancePhase()
    {
        switch (phase)
        {
            case Phase.Idle or Phase.Held:
                Begin();
                break;
            case Phase.AwaitingSchedule:
                schedule.CountDown();
                AwaitSchedule();
                break;
            case Phase.AwaitingMusic:
                AwaitMusic();
                break;
            case Phase.FadingIn when RaiseUpdate():
                AwaitFadeIn();
                break;
            case Phase.Playing when RaiseUpdate():
                WatchEnd();
                break;
            case Phase.FadingOut when RaiseUpdate():
                AwaitEnd();
                break;
            case Phase.Stopping when RaiseUpdate():
                AdvanceStop();
                break;
        }
    }

    private void Begin()
    {
        bool resumes = IsHeld;
        revision++;
        if (!resumes)
            Clip = Pref.PickNewClip();
        if (!SoundManager.Instance.TryGetAudioTypePref(player.AudioType, out IAudioPlaybackPref? typePref))
        {
            Log.Error($"{Utility.LogTitle}The ID:{player.ID} has invalid AudioType");
            phase = Phase.Stalled;
            return;
        }

        player.Track.Prepare(typePref.Volume);
        if (!HasClip)
        {
            player.EndPlaying();
        }
        else if (hasBegun)
        {
            ResumePass();
        }
        else
        {
            // The audio clock runs on during a pause, so what is left of a delay is scheduled again.
            if (!resumes)
                Prepare(Clip!.GetAudioClip()!, typePref);
            else if (schedule.IsSet)
                Schedule(AudioOutput.Clock + schedule.Remaining);
            stopMode = StopMode.Stop;
            AwaitSchedule();
        }
    }

    private void Prepare(SoundClip sound, IAudioPlaybackPref typePref)
    {
        sampleRate = sound.Frequency;
        startSample = Math.Clamp(Utility.GetSample(sampleRate, Clip!.StartPosition), 0, sound.Samples);
        endSample = Math.Clamp(sound.Samples - Utility.GetSample(sampleRate, Clip.EndPosition), startSample, sound.Samples);
        player.SetUpSource(sound, Pref.Entity!, typePref);
        startsAt = Math.Max(Pref.SeamTime, AudioOutput.Clock);
        if (Pref.ScheduledStartTime <= 0 && !(Clip.Delay > 0))
            return;

        // A scheduled source needs its track now: without one it would start past the master volume.
        player.Track.Borrow();
        passVolume = DrawVolume();
        Schedule(Pref.ScheduledStartTime > 0 ? Pref.ScheduledStartTime : startsAt + Clip.Delay);
    }

    private void Schedule(double dspTime)
    {
        Rewind();
        schedule = ScheduledStart.Play(Source, dspTime);
        player.UpdateVolume();
    }

    private void AwaitSchedule()
    {
        player.TryGetDecorator(out MusicPlayer? music);
        if (schedule.IsPending)
        {
            phase = Phase.AwaitingSchedule;
            OpenAheadOfStart(music);
            return;
        }

        phase = Phase.AwaitingMusic;
        if (music != null)
        {
            Source.ReverbZoneMix = 0;
            Source.Priority = AudioConstant.HighestPriority;
            int before = revision;
            music.DoTransition(ref Pref);
            if (before != revision)
                return;
        }

        AwaitMusic();
    }

    /// <summary>A scheduled sound starts between two frames. It is heard from its first sample only if its volume is up by then.</summary>
    private void OpenAheadOfStart(MusicPlayer? music)
    {
        if (schedule.HasSourceStarted)
            return;
        PlaybackPreference copy = Pref;
        bool keepsRealTime = Utility.GetDeltaTime() >= Time.UnscaledDelta;
        bool opens = keepsRealTime && (music?.StartsAtOnce ?? true) && !copy.HasFadeIn(Clip!.FadeIn, out _, out _);
        ClipVolume.Complete(opens ? passVolume : 0);
    }

    private void AwaitMusic()
    {
        if (player.TryGetDecorator(out MusicPlayer? music) && music.IsWaitingForTransition)
        {
            ClipVolume.Complete(0);
            return;
        }

        if (!schedule.IsSet)
            player.Track.Borrow();
        BeginPass();
    }

    private void ResumePass()
    {
        int before = revision;
        if (player.TryGetDecorator(out MusicPlayer? music))
            music.Resume();
        if (before == revision)
            BeginPass();
    }

    private void BeginPass()
    {
        if (!HasClip || Source.Clip == null)
        {
            player.EndPlaying();
            return;
        }

        phase = Phase.FadingIn;
        hasBegun = true;
        if (schedule.IsSet)
            JoinScheduledStart();
        else if (!StartPlaying())
            return;

        bool fadesIn = Pref.HasFadeIn(Clip!.FadeIn, out fadeTime, out fadeEase);
        isCrossFading = fadesIn && Pref.SeamTime > 0;
        Pref.SeamTime = 0;
        if (isCrossFading)
        {
            Source.Range = Source.Range with { FirstFadeIn = new(fadeTime * sampleRate, fadeEase.Curve()) };
            ClipVolume.Complete(passVolume);
            fadeElapsed = (float)(AudioOutput.Clock - startsAt);
        }
        else if (!fadesIn || !BeginFade(passVolume))
        {
            ClipVolume.Complete(passVolume);
            // The end is first looked for later, so that even an empty clip cannot loop or hand over endlessly within one frame.
            BeginPlaying();
        }
    }

    private void JoinScheduledStart()
    {
        // If the source has been running unheard, the sound starts over instead of losing its beginning.
        if (schedule.HasSourceStarted && ClipVolume.Current == 0)
            PlayFromStart();
        schedule = default;
    }

    /// <summary>False when a subscriber has taken control of the play.</summary>
    private bool StartPlaying()
    {
        if (stopMode == StopMode.Pause)
        {
            // A cross-fade that was interrupted by the pause; the clip volume fades in instead.
            Source.Range = Source.Range with { FirstFadeIn = default };
            Source.Resume();
        }
        else if (stopMode == StopMode.Stop || !Source.IsPlaying)
            PlayFromStart();
        stopMode = StopMode.Stop;
        return RaisePassStart();
    }

    private bool RaisePassStart()
    {
        passVolume = DrawVolume();
        int before = revision;
        player.RaiseStart();
        return before == revision && RaiseUpdate();
    }

    private void BeginPlaying()
    {
        if (Pref.IsLoop(LoopType.SeamlessLoop))
        {
            Pref.ScheduledStartTime = 0;
            Pref.ApplySeamlessFade();
        }

        Pref.HasFadeOut(Clip!.FadeOut, out fadeTime, out fadeEase);
        SetRange(fadeTime, fadeEase);
        repetitions = Source.Repetitions;
        phase = Phase.Playing;
    }

    /// <summary>
    /// The source fades out, ends and repeats on the sample. What else belongs to the end of a pass happens in the frame that renders it,
    /// so that a successor can be scheduled for the right sample.
    /// </summary>
    private void WatchEnd()
    {
        double seam = Source.ClockBeforeEnd(fadeTime * sampleRate);
        bool isLoopedByGame = Source.Loop && fadeTime <= 0 && !Pref.CanHandoverToLoop();
        if (Source.IsPlaying && (isLoopedByGame || (seam >= AudioOutput.NextFrameClock && Source.Repetitions == repetitions)))
            return;
        EndPass(Source.IsPlaying ? seam : AudioOutput.Clock);
    }

    private void EndPass(double seam)
    {
        phase = Phase.FadingOut;
        Source.Loop = false;
        Pref.SeamTime = seam;
        if (!HandOver(isEnd: false))
            return;
        IsFadingOut = fadeTime > 0 && Source.IsPlaying;
        AwaitEnd();
    }

    private void AwaitEnd()
    {
        // After a hand-over nobody can set a source going again that a fade to pitch 0 has brought to a halt.
        bool isStranded = Source.Pitch == 0 && player.GetInstanceWrapper() == null;
        if (Source.IsPlaying && Source.Repetitions == repetitions && !isStranded)
            return;
        IsFadingOut = false;
        if (isStranded || !IsRepeating)
            player.EndPlaying();
        else if (!Source.IsPlaying)
            BeginPass();
        else if (RaisePassStart())
            ContinuePass();
    }

    private void ContinuePass()
    {
        // The source has already begun the pass, with the clip's own fade-in.
        Pref.HasFadeIn(Clip!.FadeIn, out _, out _);
        ClipVolume.Complete(passVolume);
        BeginPlaying();
    }

    private void BeginStop(float overrideFade, StopMode mode)
    {
        revision++;
        steppedFrame = Time.Frame;
        phase = Phase.Stopping;
        stopMode = mode;
        Pref.SetNextFadeOut(overrideFade);
        Pref.SeamTime = 0;
        if (mode == StopMode.Stop && hasBegun && !HandOver(isEnd: true))
            return;

        if (!Pref.HasFadeOut(Clip!.FadeOut, out float fadeOut, out Ease ease) || !hasBegun)
        {
            FinishStop();
        }
        else if (IsFadingOut)
        {
            Source.Range = Source.Range with { Repeats = false };
        }
        else
        {
            fadeTime = fadeOut;
            fadeEase = ease;
            if (!BeginFade(0))
                FinishStop();
        }
    }

    // A stop during the clip's own fade-out lets that fade run on instead of starting another.
    private void AdvanceStop()
    {
        bool isRunning = IsFadingOut ? Source.IsPlaying && Source.Repetitions == repetitions && Source.Pitch != 0 : AdvanceFade();
        if (!isRunning)
            FinishStop();
    }

    private void FinishStop()
    {
        if (stopMode == StopMode.Pause)
        {
            Source.Pause();
        }
        else if (stopMode == StopMode.Mute)
        {
            player.Track.TrackVolume.Complete(0);
        }
        else
        {
            player.EndPlaying();
            return;
        }

        phase = Phase.Held;
        IsFadingOut = false;
        RaiseStopped();
    }

    /// <summary>False when a subscriber has taken control of the play, or its scheduled end has come.</summary>
    private bool RaiseUpdate()
    {
        int before = revision;
        player.RaiseUpdate();
        if (before == revision && Pref.ScheduledEndTime > 0 && AudioOutput.Clock >= Pref.ScheduledEndTime)
            player.EndPlaying();
        return before == revision;
    }

    private bool HandOver(bool isEnd)
    {
        int before = revision;
        player.TriggerPlaybackHandover(isEnd);
        return before == revision;
    }

    private bool BeginFade(float target)
    {
        ClipVolume.SetTarget(target);
        fadeElapsed = 0;
        return AdvanceFade();
    }

    private void AwaitFadeIn()
    {
        if (AdvanceFadeIn())
        {
            WatchShortPass();
            return;
        }

        BeginPlaying();
        WatchEnd();
    }

    private bool AdvanceFadeIn()
    {
        if (!isCrossFading)
            return AdvanceFade();
        fadeElapsed += Utility.GetDeltaTime();
        return fadeElapsed < fadeTime;
    }

    private bool AdvanceFade() => ClipVolume.Update(ref fadeElapsed, fadeTime, fadeEase);

    private float DrawVolume() => Clip!.Volume * Pref.Entity!.GetMasterVolume();

    private void PlayFromStart()
    {
        Rewind();
        if (startsAt > AudioOutput.Clock)
            Source.PlayAt(startsAt);
        else
            Source.Play();
    }

    private void Rewind()
    {
        // Stopping also drops the source's scheduled end.
        Source.Stop();
        Source.SamplePosition = startSample;
        Source.EndAt(Pref.ScheduledEndTime);
        SetRange(fadeOut: 0, default);
    }

    private void SetRange(float fadeOut, Ease ease)
    {
        SoundClip sound = Source.Clip!;
        // A sound that is cut off at a high level would click.
        var cut = new RangeFade(Math.Min(MinFade * sampleRate, (endSample - startSample) / 4), smoothCut);
        bool repeats = IsRepeating, isEndless = repeats && fadeOut <= 0 && sound.CanContinue(endSample, startSample);
        RangeFade fadeIn = Clip!.FadeIn > 0 && fadeOut > 0 ? new(Clip.FadeIn * sampleRate, SoundManager.FadeInEase.Curve()) : startSample > 0 ? cut : default;
        Source.Range = new PlayRange(startSample, sound.Samples - endSample)
        {
            Repeats = repeats,
            FirstFadeIn = startSample > 0 ? cut : default,
            FadeIn = repeats && !isEndless ? fadeIn : default,
            FadeOut = isEndless ? default : fadeOut > MinFade ? new(fadeOut * sampleRate, ease.Curve()) : cut,
        };
    }
}
