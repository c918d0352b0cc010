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

    private readonly List<Track> tracks = [];
    private string? source;
    private Task<Film>? opening;
    private Film? film;
    private DecodeSession? showing, following;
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
    public bool IsPrepared => film != null;

    /// <summary>True from <see cref="Play"/> on, including while the file is still being opened.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>The index of the frame in the target; -1 before the first one.</summary>
    public long Frame { get; private set; } = -1;

    /// <summary>The number of audio tracks; 0 until the video is prepared.</summary>
    public int TrackCount => film?.Tracks ?? 0;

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
        opening ??= film != null ? Task.FromResult(film) : Film.Open(source ?? "");
    }

    /// <summary>Starts or resumes playback, preparing the video first if necessary.</summary>
    public void Play()
    {
        ThrowIfDestroyed();
        IsPlaying = true;
        if (film == null)
            Prepare();
    }

    /// <summary>Halts playback and keeps the position.</summary>
    public void Pause() => IsPlaying = false;

    /// <summary>Stops playback, rewinds and closes the file.</summary>
    public void Stop()
    {
        IsPlaying = false;
        (opening, film, time, Frame) = (null, null, 0, -1);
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
        Module<AudioState>.Current.Others.Add(this);
    }

    internal override void SwitchedOff()
    {
        Module<VideoPlayers>.Current.Remove(this);
        Module<AudioState>.Current.Others.Remove(this);
        Stop();
    }

    internal void Step(double seconds)
    {
        if (opening is { IsCompleted: true } done)
            Opened(done);
        if (!IsPlaying || film is not { } playing || Target is not { } target || target == null)
            return;
        if (showing == null || showing.Pictures.Width != target.Width || showing.Pictures.Height != target.Height)
        {
            Close();
            showing = new(playing, time, target.Width, target.Height);
        }

        if (Show(showing, target, playing, seconds))
            End(playing, target);
    }

    void IVoiceSource.Order(SoundFrame frame, in Listener listener)
    {
        for (int i = 0; i < tracks.Count; i++)
        {
            Track track = tracks[i];
            TrackStream? sound = IsPlaying && showing is { Taken: > 0 } now && i < now.Tracks.Length ? now.Tracks[i] : null;
            if (sound == null && track.Voice.IsQuiet)
                continue;
            if (!ReferenceEquals(sound, track.Sound))
            {
                track.Sound = sound;
                track.Start++;
            }

            float volume = track.IsMute ? 0 : track.Volume;
            frame.Voices.Add((track.Voice, new()
            {
                Sound = sound,
                Start = track.Start,
                From = showing == null ? 0 : (time - showing.Start) * SoundRenderer.SampleRate,
                Rate = 1,
                Gains = new(volume, 0, 0, volume),
                FirstEffect = frame.Effects.Count,
            }));
        }
    }

    private void Opened(Task<Film> done)
    {
        opening = null;
        if (done.IsCompletedSuccessfully)
        {
            film = done.Result;
            if (film.Tracks > 0)
                TrackAt(film.Tracks - 1);
            Prepared.Invoke(this);
        }
        else
        {
            Fail(done.Exception!.GetBaseException().Message);
        }
    }

    /// <summary>Uploads the frame that is due to the target. Returns true at the end of the video.</summary>
    private bool Show(DecodeSession now, TargetTexture target, Film film, double seconds)
    {
        // The clock starts with the first frame, and stalls whenever the decoder falls behind.
        if (now.Taken > 0)
            time += seconds;
        long due = (long)((time - now.Start) * film.Rate + 1e-6) + 1;
        byte[]? picture = null;
        while (now.Taken < due && now.Pictures.TryTake(out byte[]? next))
        {
            if (picture != null)
                now.Pictures.GiveBack(picture);
            picture = next;
            now.Taken++;
        }

        if (picture != null)
        {
            Write(target, picture);
            now.Pictures.GiveBack(picture);
            Frame = (long)Math.Round(now.Start * film.Rate) + now.Taken - 1;
        }

        if (now.Taken >= due)
        {
            if (Loop && following == null && film.Seconds > 0 && time > film.Seconds - LoopAhead)
                following = new(film, 0, target.Width, target.Height);
            return false;
        }

        if (now.Pictures.IsOver)
            return true;
        time = Math.Min(time, now.Start + now.Taken / film.Rate);
        return false;
    }

    private void End(Film film, TargetTexture target)
    {
        string error = showing!.Pictures.Error;
        if (showing.Taken == 0)
        {
            Fail(error.Length > 0 ? $"{film.Path} can't be decoded: {error}" : $"{film.Path} has no pictures.");
            return;
        }

        if (error.Length > 0 && !hasReportedDamage)
        {
            hasReportedDamage = true;
            Log.Warning($"{film.Path} is damaged and was played as far as possible: {error}", this);
        }

        showing.Dispose();
        time = 0;
        (showing, following) = (following, null);
        IsPlaying = Loop;
        EndReached.Invoke(this);
        if (showing != null && !IsPlaying)
            Close();
    }

    private void Fail(string why)
    {
        Stop();
        Log.Warning(why, this);
        Failed.Invoke(this, why);
    }

    private void Close()
    {
        showing?.Dispose();
        following?.Dispose();
        showing = following = null;
    }

    private Track TrackAt(int number)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(number);
        while (tracks.Count <= number)
            tracks.Add(new());
        return tracks[number];
    }

    private static void Write(TargetTexture target, byte[] picture)
    {
        if (target.Format == PixelFormat.Rgba8)
            target.WritePart(new(0, 0, target.Width, target.Height), picture);
        else
            target.Write(System.Runtime.InteropServices.MemoryMarshal.Cast<byte, Color32>(picture));
    }

    private sealed class Track
    {
        public float Volume = 1;
        public bool IsMute;
        public int Start;
        public TrackStream? Sound;

        public Voice Voice { get; } = new();
    }
}
