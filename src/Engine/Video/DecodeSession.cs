namespace Engine.Video;

/// <summary>The decoders for a video's frames and audio tracks, all started at the same time position.</summary>
internal sealed class DecodeSession : IDisposable
{
    public DecodeSession(Film film, double start, int width, int height)
    {
        Start = start;
        Pictures = new(film, start, width, height);
        Tracks = [.. Enumerable.Range(0, film.Tracks).Select(track => new TrackStream(film, track, start))];
    }

    /// <summary>The position in the video at which decoding began, in seconds.</summary>
    public double Start { get; }

    public PictureStream Pictures { get; }

    public TrackStream[] Tracks { get; }

    /// <summary>The number of frames consumed so far.</summary>
    public long Taken { get; set; }

    public void Dispose()
    {
        Pictures.Dispose();
        foreach (TrackStream track in Tracks)
            track.Dispose();
    }
}
