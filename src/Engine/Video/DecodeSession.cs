namespace Engine.Video;

/// <summary>The decoders for a video's frames and audio tracks, all started at the same time position.</summary>
internal sealed class DecodeSession : IDisposable
{
    public DecodeSession(VideoFile video, double start, int width, int height)
    {
        Start = start;
        Frames = new(video, start, width, height);
        Tracks = [.. Enumerable.Range(0, video.Tracks).Select(track => new TrackStream(video, track, start))];
    }

    /// <summary>The position in the video at which decoding began, in seconds.</summary>
    public double Start { get; }

    public FrameStream Frames { get; }

    public TrackStream[] Tracks { get; }

    /// <summary>The number of frames consumed so far.</summary>
    public long Taken { get; set; }

    public void Dispose()
    {
        Frames.Dispose();
        foreach (TrackStream track in Tracks)
            track.Dispose();
    }
}
