using Engine.Application;
using Engine.Audio;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Video;

/// <summary>Plays a film into a texture.</summary>
public sealed class VideoPlayer : Component, IVoiceSource
{
    // So long before its end a looping film is decoded again, so that it goes on without a gap.
    private const double LoopAhead = 1;

    private readonly List<Track> tracks = [];
    private string? source;
    private Task<Film>? opening;
    private Film? film;
    private DecodeSession? showing, following;
    private double time;
    private bool hasReportedDamage;

    /// <summary>The path of the film; null clears it.</summary>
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

    /// <summary>The texture that its pictures go to.</summary>
    public TargetTexture? Target { get; set; }

    /// <summary>Whether it begins again at its end.</summary>
    public bool Loop { get; set; }

    /// <summary>Whether it can play at once.</summary>
    public bool IsPrepared => film != null;

    /// <summary>Whether it plays.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>The number of the picture in the texture; -1 before the first.</summary>
    public long Frame { get; private set; } = -1;

    /// <summary>The number of sound tracks.</summary>
    public int TrackCount => film?.Tracks ?? 0;

    /// <summary>It can play now.</summary>
    public Signal<VideoPlayer> Prepared { get; set; } = new();

    /// <summary>The film has ended, also before it begins again.</summary>
    public Signal<VideoPlayer> EndReached { get; set; } = new();

    /// <summary>It can't play, and why.</summary>
    public Signal<VideoPlayer, string> Failed { get; set; } = new();

    /// <summary>Opens the film.</summary>
    public void Prepare()
    {
        ThrowIfDestroyed();
        opening ??= film != null ? Task.FromResult(film) : Film.Open(source ?? "");
    }

    /// <summary>Plays, or plays on.</summary>
    public void Play()
    {
        ThrowIfDestroyed();
        IsPlaying = true;
        if (film == null)
            Prepare();
    }

    /// <summary>Stands still.</summary>
    public void Pause() => IsPlaying = false;

    /// <summary>Ends it and closes the film.</summary>
    public void Stop()
    {
        IsPlaying = false;
        (opening, film, time, Frame) = (null, null, 0, -1);
        hasReportedDamage = false;
        Close();
    }

    /// <summary>Silences a sound track.</summary>
    public void SetMute(int track, bool mute) => TrackAt(track).IsMute = mute;

    /// <summary>How loud a sound track is, from 0 to 1.</summary>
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

    /// <summary>Brings the picture that is due into the texture; true at the end.</summary>
    private bool Show(DecodeSession now, TargetTexture target, Film film, double seconds)
    {
        // The film begins with its first picture, and waits for each that is not decoded yet.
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
