namespace Tovin.NuvoAudio.Runtime;

/// <summary>
/// The course of one play, from its start to its end or stop, advanced once a frame. A state machine instead of coroutines, so that a play allocates nothing.
/// Subscribers, hand-overs and music transitions run game code, which may stop the play or reuse the player: after each, <see cref="revision"/> is checked.
/// </summary>
internal sealed class Playback(AudioPlayer player)
{
    // In seconds.
    private const float MinFade = 0.005f;

    // A successor is scheduled this many seconds before it takes over, so that a long frame leaves no gap.
    private const double HandoverAhead = 0.1;

    private static readonly Func<float, float> smoothCut = static t => t * t * (3 - 2 * t);

    private Phase phase;
    private StopMode stopMode;
    private Action? onStopped;
    private int revision, steppedFrame;
    private int startSample, endSample, sampleRate, repetitions;
    private double startsAt;
    private float passVolume, fadeOut;
    private bool isScheduled, hasBegun;

    private enum Phase
    {
        Idle,
        AwaitingSchedule,
        AwaitingMusic,
        Playing,
        Ending,
        Ringing,
        Stopping,

        /// <summary>Paused or muted.</summary>
        Held,

        /// <summary>The sound has no valid audio type and stays until it is stopped.</summary>
        Stalled,
    }

    public INuvoAudioClip? Clip { get; private set; }

    public bool IsStopping => phase == Phase.Stopping;

    public bool IsHeld => phase == Phase.Held;

    /// <summary>The play is over, but an added echo or reverb is still heard.</summary>
    public bool IsRinging => phase == Phase.Ringing;

    /// <summary>The fade-out at the end of the clip is running.</summary>
    public bool IsFadingOut { get; private set; }

    private AudioEmitter Source => player.AudioSource;

    private Fader ClipVolume => player.Track.ClipVolume;

    private ref PlaybackPreference Pref => ref player.Pref;

    private bool HasClip => Source != null && Clip != null && Clip.IsValid();

    private bool IsRepeating => Pref.IsLoop(LoopType.Loop) && Pref.CanLoopIfIsChainedMode();

    // A sound that is cut off at a high level would click.
    private RangeFade Cut => new(Math.Min(MinFade * sampleRate, (endSample - startSample) / 4), smoothCut);

    /// <summary>The music that this one has waited for has just ended.</summary>
    private bool IsAboutToSound =>
        phase == Phase.AwaitingMusic && player.TryGetDecorator(out MusicPlayer? music) && !music.IsWaitingForTransition;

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

    public void MoveStart(double dspTime)
    {
        Pref.ScheduledStartTime = dspTime;
        if (!isScheduled)
            return;
        startsAt = dspTime;
        Source.MoveStart(dspTime);
    }

    public void Stop(float overrideFade, StopMode mode, Action? onFinished)
    {
        // Only an immediate stop cuts into a running one, but every caller hears of the end.
        if (player.IsEnding || (IsStopping && !Numbers.Near(overrideFade, 0)))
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
            RaiseStopped();
            if (play == player.PlayNumber)
                player.EndPlaying();
        }
    }

    /// <summary>Ends a sound after the fade that would have led to a pause.</summary>
    public void DropPause()
    {
        if (IsStopping)
            stopMode = StopMode.Stop;
    }

    /// <summary>Pauses a sound at once that is still fading to its pause, so that it can resume.</summary>
    public void FinishPause()
    {
        if (IsStopping && stopMode != StopMode.Stop)
            FinishStop();
    }

    /// <summary>Forgets the play, except for the stop callbacks that are still owed.</summary>
    public void Halt()
    {
        revision++;
        phase = Phase.Idle;
        stopMode = StopMode.Stop;
        Clip = null;
        IsFadingOut = false;
        isScheduled = false;
        hasBegun = false;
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
                AwaitSchedule();
                break;
            case Phase.AwaitingMusic:
                AwaitMusic();
                break;
            case Phase.Playing when RaiseUpdate():
                WatchEnd();
                break;
            case Phase.Ending when RaiseUpdate():
                AwaitEnd();
                break;
            case Phase.Ringing when !Source.IsRinging:
                player.EndPlaying();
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
            if (!resumes)
                Prepare(Clip!.GetAudioClip()!, typePref);
            else if (isScheduled)
                Schedule(AudioOutput.Clock + startsAt);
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

    /// <summary>Lets the source start by itself, on the sample. Music that has to wait for its turn by then stays silent, and starts over.</summary>
    private void Schedule(double dspTime)
    {
        isScheduled = true;
        startsAt = dspTime;
        PlayFromStart();
        OpenPass();
        if (player.TryGetDecorator(out MusicPlayer? music) && !music.StartsAtOnce)
            ClipVolume.Complete(0);
    }

    private void AwaitSchedule()
    {
        if (isScheduled && startsAt > AudioOutput.Clock)
        {
            phase = Phase.AwaitingSchedule;
            return;
        }

        phase = Phase.AwaitingMusic;
        if (player.TryGetDecorator(out MusicPlayer? music))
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

    private void AwaitMusic()
    {
        if (player.TryGetDecorator(out MusicPlayer? music) && music.IsWaitingForTransition)
        {
            ClipVolume.Complete(0);
            return;
        }

        if (!isScheduled)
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

        hasBegun = true;
        bool isHeard = isScheduled && ClipVolume.Current > 0;
        if (isScheduled && !isHeard)
            PlayFromStart();
        else if (!isScheduled && !StartPlaying())
            return;
        isScheduled = false;
        phase = Phase.Playing;
        if (!isHeard)
            OpenPass();
    }

    /// <summary>False when a subscriber has taken control of the play.</summary>
    private bool StartPlaying()
    {
        if (stopMode == StopMode.Pause)
            Source.Resume();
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

    /// <summary>Sets the volume and the fades of a pass. The source fades, ends and repeats by itself, on the sample.</summary>
    private void OpenPass()
    {
        ClipVolume.Complete(passVolume);
        Pref.HasFadeIn(Clip!.FadeIn, out float fadeIn, out Ease fadeInEase);
        // Only a cross-fade changes its length with the pitch, as the fade-out before it does.
        if (Pref.SeamTime <= 0)
            fadeIn *= Math.Abs(Source.Pitch);
        if (Pref.IsLoop(LoopType.SeamlessLoop))
        {
            Pref.ScheduledStartTime = 0;
            Pref.ApplySeamlessFade();
        }

        Pref.HasFadeOut(Clip.FadeOut, out fadeOut, out Ease fadeOutEase);
        // Even a short clip fades in to its full volume before it fades out.
        fadeOut = Math.Clamp((float)(endSample - startSample) / sampleRate - fadeIn, 0, Math.Max(0, fadeOut));
        SetRange(fadeIn, fadeInEase, fadeOutEase);
        repetitions = Source.Repetitions;
    }

    // The end is first looked for in the frame after the start, so that even an empty clip cannot loop or hand over endlessly within one frame.
    private void WatchEnd()
    {
        // The source counts anew from each new position, which is no new pass.
        repetitions = Math.Min(repetitions, Source.Repetitions);
        // A seamless loop whose end continues with its start repeats like a plain one.
        bool handsOver = Pref.CanHandoverToLoop() && !Source.Range.Repeats, isLoopedByGame = Source.Loop && fadeOut <= 0 && !handsOver;
        double seam = Source.ClockBeforeEnd(fadeOut * sampleRate);
        bool isOver = Source.Repetitions != repetitions || seam <= AudioOutput.Clock + (handsOver ? HandoverAhead : 0);
        if (Source.IsPlaying && (isLoopedByGame || !isOver))
            return;
        phase = Phase.Ending;
        Pref.SeamTime = Source.IsPlaying ? seam : AudioOutput.Clock;
        Source.Loop = false;
        if (handsOver && !HandOver(isEnd: false))
            return;
        IsFadingOut = fadeOut > 0 && Source.IsPlaying;
        AwaitEnd();
    }

    private void AwaitEnd()
    {
        // After a hand-over nobody can set a source going again that a fade to pitch 0 has brought to a halt.
        bool isStranded = Source.Pitch == 0 && player.GetInstanceWrapper() == null;
        if (Source.IsPlaying && Source.Repetitions == repetitions && !isStranded)
            return;
        IsFadingOut = false;
        if (Source.IsPlaying && !isStranded)
        {
            if (!RaisePassStart())
                return;
            phase = Phase.Playing;
            OpenPass();
        }
        else if (Source.IsRinging)
        {
            phase = Phase.Ringing;
            player.RaiseEnd();
            RaiseStopped();
        }
        else
        {
            player.EndPlaying();
        }
    }

    private void BeginStop(float overrideFade, StopMode mode)
    {
        revision++;
        steppedFrame = Time.Frame;
        phase = Phase.Stopping;
        stopMode = mode;
        // The clip's own fade-out leads to its end, from which not even a loop would resume.
        IsFadingOut &= mode == StopMode.Stop;
        Pref.SetNextFadeOut(overrideFade);
        Pref.SeamTime = 0;
        if (mode == StopMode.Stop && hasBegun && !HandOver(isEnd: true))
            return;

        bool fades = Pref.HasFadeOut(Clip!.FadeOut, out float fadeTime, out Ease ease);
        // Until the seam, only the pass before this one is heard.
        if (startsAt > AudioOutput.Clock)
            player.Track.PreviousClipVolume?.FadeTo(0, fadeTime, ease);
        if (!fades || !hasBegun)
            FinishStop();
        else if (IsFadingOut)
            Source.Range = Source.Range with { Repeats = false };
        else
            ClipVolume.FadeTo(0, fadeTime, ease);
        // No successor follows any more, so the pass itself repeats until the fade is over.
        if (ClipVolume.IsFading && !Source.Range.Repeats && Pref.IsLoop(LoopType.SeamlessLoop) && Pref.CanLoopIfIsChainedMode())
            Source.Range = Source.Range with { Repeats = true, FadeIn = Cut, FadeOut = Cut };
    }

    // A stop during the clip's own fade-out lets that fade run on instead of starting another.
    private void AdvanceStop()
    {
        bool isRunning = IsFadingOut ? Source.IsPlaying && Source.Repetitions == repetitions && Source.Pitch != 0 : ClipVolume.IsFading;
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
        // What is left of a delay, because the audio clock runs on.
        if (isScheduled)
            startsAt -= AudioOutput.Clock;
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

    private float DrawVolume() => Clip!.Volume * Pref.Entity!.GetMasterVolume();

    private void PlayFromStart()
    {
        // Stopping also drops the source's scheduled end.
        Source.Stop();
        Source.SamplePosition = startSample;
        Source.EndAt(Pref.ScheduledEndTime);
        if (startsAt > AudioOutput.Clock)
            Source.PlayAt(startsAt);
        else
            Source.Play();
    }

    private void SetRange(float firstFadeIn, Ease fadeInEase, Ease fadeOutEase)
    {
        SoundClip sound = Source.Clip!;
        RangeFade start = startSample > 0 ? Cut : default;
        bool isFollowedByItself = IsRepeating
            ? !(Clip!.FadeIn > 0)
            : Pref.IsLoop(LoopType.SeamlessLoop) && Pref.CanLoopIfIsChainedMode() && !(Clip!.Delay > 0)
                && Pref.Entity!.PlayMode is MulticlipsPlayMode.Single or MulticlipsPlayMode.Chained;
        bool isEndless = isFollowedByItself && fadeOut <= 0 && sound.CanContinue(endSample, startSample);
        Source.Range = new PlayRange(startSample, sound.Samples - endSample)
        {
            // Successors each draw a random pitch of their own.
            Repeats = IsRepeating || isEndless && Pref.Entity is AudioEntity entity && !entity.RandomFlags.Contains(RandomFlag.Pitch),
            FirstFadeIn = firstFadeIn > 0 ? new(firstFadeIn * sampleRate, fadeInEase.Curve()) : start,
            FadeIn = isEndless ? default : Clip!.FadeIn > 0 ? new(Clip.FadeIn * sampleRate, SoundManager.FadeInEase.Curve()) : start,
            FadeOut = isEndless ? default : fadeOut > MinFade ? new(fadeOut * sampleRate, fadeOutEase.Curve()) : Cut,
        };
    }
}
