using Engine.Application;
using Engine.Audio;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Video;

/// <summary>Plays a video file into a render target, with sound. Needs ffmpeg. All signals are raised on the main thread.</summary>
public sealed class VideoPlayer : Component, IVoiceSource
{
    // A looping video starts a second decoder this many seconds before its end, to loop without a gap.
    private const double LoopAhead = 1;

    // In seconds. Following the sound in smaller steps would make the picture judder.
    private const double MaxDrift = 0.08;

    private readonly List<Track> tracks = [];
    private string? source;
    private Task<VideoFile>? opening;
    private VideoFile? video;
    private DecodeSession? session, nextSession;
    private double time;
    private bool hasReportedDamage;

    /// <summary>The path of the video file, or null. Changing it stops playback.</summary>
    public string? Source
    {
        get => source;
        set
        {
            if (source == value)
                return;
            Stop();
            source = value;
        }
    }

    /// <summary>Receives the frames, scaled to its size. Playback doesn't advance without a target.</summary>
    public TargetTexture? Target { get; set; }

    public bool Loop { get; set; }

    /// <summary>True once the file has been opened, until <see cref="Stop"/>.</summary>
    public bool IsPrepared => video != null;

    /// <summary>True from <see cref="Play"/> on, including while the file is still being opened.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>The index of the frame in the target; -1 before the first one.</summary>
    public long Frame { get; private set; } = -1;

    /// <summary>The number of audio tracks; 0 until the video is prepared.</summary>
    public int TrackCount => video?.Tracks ?? 0;

    /// <summary>Raised when the file has been opened.</summary>
    public Signal<VideoPlayer> Prepared { get; set; } = new();

    /// <summary>Raised at the end of the video, and at the end of each loop.</summary>
    public Signal<VideoPlayer> EndReached { get; set; } = new();

    /// <summary>Raised with the reason when the file can't be opened or decoded. The player has stopped by then.</summary>
    public Signal<VideoPlayer, string> Failed { get; set; } = new();

    /// <summary>Opens the file in the background; <see cref="Prepared"/> or <see cref="Failed"/> follows.</summary>
    public void Prepare()
    {
        ThrowIfDestroyed();
        opening ??= video != null ? Task.FromResult(video) : VideoFile.Open(source ?? "");
    }

    /// <summary>Starts or resumes playback, preparing the video first if necessary.</summary>
    public void Play()
    {
        ThrowIfDestroyed();
        IsPlaying = true;
        if (video == null)
            Prepare();
    }

    /// <summary>Halts playback and keeps the position.</summary>
    public void Pause() => IsPlaying = false;

    /// <summary>Stops playback, rewinds and closes the file.</summary>
    public void Stop()
    {
        IsPlaying = false;
        opening = null;
        video = null;
        time = 0;
        Frame = -1;
        hasReportedDamage = false;
        Close();
    }

    /// <summary>Mutes or unmutes an audio track.</summary>
    public void SetMute(int track, bool mute) => TrackAt(track).IsMute = mute;

    /// <summary>Sets the volume of an audio track, from 0 to 1.</summary>
    public void SetVolume(int track, float volume) => TrackAt(track).Volume = volume;

    internal override void SwitchedOn()
    {
        Module<VideoPlayers>.Current.Add(this);
        Module<AudioState>.Current.OtherSources.Add(this);
    }

    internal override void SwitchedOff()
    {
        Module<VideoPlayers>.Current.Remove(this);
        Module<AudioState>.Current.OtherSources.Remove(this);
        Stop();
    }

    internal void Step(double seconds)
    {
        if (opening is { IsCompleted: true } done)
            Opened(done);
        if (!IsPlaying || video is not { } playing || Target is not { } target || target == null)
            return;
        if (session == null || session.Frames.Width != target.Width || session.Frames.Height != target.Height)
        {
            Close();
            session = new(playing, time, target.Width, target.Height);
        }

        if (ShowDueFrame(session, target, playing, seconds))
            End(playing, target);
    }

    void IVoiceSource.Submit(SoundFrame frame, in Listener listener)
    {
        for (int i = 0; i < tracks.Count; i++)
        {
            Track track = tracks[i];
            TrackStream? sound = IsPlaying && session is { Taken: > 0 } now && i < now.Tracks.Length ? now.Tracks[i] : null;
            if (sound == null && track.Voice.IsQuiet)
                continue;
            if (!ReferenceEquals(sound, track.Sound))
            {
                track.Sound = sound;
                track.PlaybackId++;
            }

            float volume = track.IsMute ? 0 : track.Volume;
            frame.Voices.Add((track.Voice, new()
            {
                Sound = sound,
                PlaybackId = track.PlaybackId,
                From = session == null ? 0 : (time - session.Start) * SoundRenderer.SampleRate,
                Rate = 1,
                Gains = new(volume, 0, 0, volume),
                FirstEffect = frame.Effects.Count,
            }));
        }
    }

    private void Opened(Task<VideoFile> done)
    {
        opening = null;
        if (done.IsCompletedSuccessfully)
        {
            video = done.Result;
            if (video.Tracks > 0)
                TrackAt(video.Tracks - 1);
            Prepared.Invoke(this);
        }
        else
        {
            Fail(done.Exception!.GetBaseException().Message);
        }
    }

    /// <summary>Uploads the frame that is due to the target. Returns true at the end of the video.</summary>
    private bool ShowDueFrame(DecodeSession current, TargetTexture target, VideoFile video, double seconds)
    {
        // The clock starts with the first frame, and stalls whenever the decoder falls behind. The sound doesn't, so the clock follows it.
        if (current.Taken > 0)
            time += seconds;
        if (TimeOfSound(current) is { } heard && Math.Abs(heard - time) > MaxDrift)
            time = heard;
        long due = (long)((time - current.Start) * video.Rate + 1e-6) + 1;
        byte[]? frame = null;
        while (current.Taken < due && current.Frames.TryTake(out byte[]? next))
        {
            if (frame != null)
                current.Frames.GiveBack(frame);
            frame = next;
            current.Taken++;
        }

        if (frame != null)
        {
            Write(target, frame);
            current.Frames.GiveBack(frame);
            Frame = (long)Math.Round(current.Start * video.Rate) + current.Taken - 1;
        }

        if (current.Taken >= due)
        {
            if (Loop && nextSession == null && video.Seconds > 0 && time > video.Seconds - LoopAhead)
                nextSession = new(video, 0, target.Width, target.Height);
            return false;
        }

        if (current.Frames.IsOver)
            return true;
        time = Math.Min(time, current.Start + current.Taken / video.Rate);
        return false;
    }

    /// <summary>Null while no sound of this session is playing.</summary>
    private double? TimeOfSound(DecodeSession current) =>
        tracks is [{ Sound: { } sound } track, ..] && sound == current.Tracks[0]
            ? current.Start + track.Voice.PositionOf(track.PlaybackId) / SoundRenderer.SampleRate
            : null;

    private void End(VideoFile video, TargetTexture target)
    {
        string error = session!.Frames.Error;
        if (session.Taken == 0)
        {
            Fail(error.Length > 0 ? $"{video.Path} can't be decoded: {error}" : $"{video.Path} has no video frames.");
            return;
        }

        if (error.Length > 0 && !hasReportedDamage)
        {
            hasReportedDamage = true;
            Log.Warning($"{video.Path} is damaged and was played as far as possible: {error}", this);
        }

        session.Dispose();
        time = 0;
        (session, nextSession) = (nextSession, null);
        IsPlaying = Loop;
        EndReached.Invoke(this);
        if (session != null && !IsPlaying)
            Close();
    }

    private void Fail(string reason)
    {
        Stop();
        Log.Warning(reason, this);
        Failed.Invoke(this, reason);
    }

    private void Close()
    {
        session?.Dispose();
        nextSession?.Dispose();
        session = nextSession = null;
    }

    private Track TrackAt(int number)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(number);
        while (tracks.Count <= number)
            tracks.Add(new());
        return tracks[number];
    }

    private static void Write(TargetTexture target, byte[] frame)
    {
        if (target.Format == PixelFormat.Rgba8)
            target.WritePart(new(0, 0, target.Width, target.Height), frame);
        else
            target.Write(System.Runtime.InteropServices.MemoryMarshal.Cast<byte, Color32>(frame));
    }

    private sealed class Track
    {
        public float Volume = 1;
        public bool IsMute;
        public int PlaybackId;
        public TrackStream? Sound;

        public Voice Voice { get; } = new();
    }
}
