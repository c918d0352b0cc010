using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Video;

/// <summary>Plays a film into a texture.</summary>
public sealed class VideoPlayer : Component
{
    /// <summary>The path of the film; null clears it.</summary>
    public string? Source { get; set; }

    /// <summary>The texture that its pictures go to.</summary>
    public TargetTexture? Target { get; set; }

    /// <summary>Whether it begins again at its end.</summary>
    public bool Loop { get; set; }

    /// <summary>Whether it can play at once.</summary>
    public bool IsPrepared => false;

    /// <summary>Whether it plays.</summary>
    public bool IsPlaying => false;

    /// <summary>The number of the picture in the texture; -1 before the first.</summary>
    public long Frame => -1;

    /// <summary>The number of sound tracks.</summary>
    public int TrackCount => 0;

    /// <summary>It can play now.</summary>
    public Signal<VideoPlayer> Prepared { get; set; } = new();

    /// <summary>The film has ended, also before it begins again.</summary>
    public Signal<VideoPlayer> EndReached { get; set; } = new();

    /// <summary>It can't play, and why.</summary>
    public Signal<VideoPlayer, string> Failed { get; set; } = new();

    /// <summary>Opens the film.</summary>
    public void Prepare() => MainThread.Post(() =>
    {
        if (!IsRemoved)
            Failed.Invoke(this, "Films can't be played yet.");
    });

    /// <summary>Plays, or plays on.</summary>
    public void Play() { }

    /// <summary>Stands still.</summary>
    public void Pause() { }

    /// <summary>Ends it and closes the film.</summary>
    public void Stop() { }

    /// <summary>Silences a sound track.</summary>
    public void SetMute(int track, bool mute) { }

    /// <summary>How loud a sound track is, from 0 to 1.</summary>
    public void SetVolume(int track, float volume) { }
}
